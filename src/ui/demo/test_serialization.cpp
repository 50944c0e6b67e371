#include "ui/demo/test_serialization.h"

#include "common/text_format.h"
#include "engine/json.h"
#include "engine/log.h"

namespace tidewake {

std::string TestSerialization::Test::ToString() {
    std::string list;
    for (const DictItem& item : _list) list += (list.empty() ? "" : ", ") + item._caption;
    return FormatText("{0} - {1} - {2} - {3} - {4} - {5} - {6}",
                      {_bool ? "True" : "False", _int, _float, _double, _string, list, ToJson(_dict.Items())});
}

void TestSerialization::OnStart() {
    Test initial, serialized, deserialized;
    serialized._bool = true;
    serialized._int = 3;
    serialized._float = 3;
    serialized._double = 3;
    serialized._string = "Serialize Test";
    serialized._list.push_back({"List item"});
    serialized._dict.Set({"Dictionary Entry"});
    FromJson(ToJson(serialized), deserialized);
    LogInformation("Initial : " + initial.ToString());
    LogInformation("Serialized : " + serialized.ToString());
    LogInformation("Deserialized : " + deserialized.ToString());
}

namespace {

struct Employee {
    std::string id, name;
    int salary = 0;
    template<class Visitor> void Fields(Visitor& field) {
        field("id", id);
        field("name", name);
        field("salary", salary);
    }
};

struct Division {
    std::string id;
    std::vector<Employee> staff;
    template<class Visitor> void Fields(Visitor& field) {
        field("id", id);
        field("staff", staff);
    }
};

struct Company {
    std::vector<Division> groups;
    template<class Visitor> void Fields(Visitor& field) { field("groups", groups); }
};

}

void JsonTest::OnCreate() {
    Company company{{{"div1", {{"emp1", "Alpha", 1000}, {"emp2", "Beta", 800}, {"emp3", "Charlie", 500}}},
                     {"div2", {{"emp4", "Zulu", 200}}}}};
    std::string text = ToJson(company);
    LogInformation("initial json is " + text);
    Company copy;
    FromJson(text, copy);
    LogInformation("final json is " + ToJson(copy));
}

}
