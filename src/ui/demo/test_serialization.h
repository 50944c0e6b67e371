// Writes records as JSON, reads them back and logs the result.
#pragma once

#include "common/collections.h"
#include "engine/component.h"

namespace tidewake {

class TestSerialization : public Component {
public:
    struct DictItem {
        std::string _caption = "Empty";
        const std::string& GetId() const { return _caption; }
        template<class Visitor> void Fields(Visitor& field) { field("_caption", _caption); }
    };

    struct Test {
        bool _bool = false;
        int _int = 0;
        float _float = 0;
        double _double = 0;
        std::string _string = "Empty";
        SerializableDictionary<DictItem> _dict;
        std::vector<DictItem> _list;
        template<class Visitor> void Fields(Visitor& field) {
            field("_bool", _bool);
            field("_int", _int);
            field("_float", _float);
            field("_double", _double);
            field("_string", _string);
            field("_dict", _dict);
            field("_list", _list);
        }
        std::string ToString();
    };

protected:
    void OnStart() override;
};

// Writes and reads nested lists of records.
class JsonTest : public Component {
protected:
    void OnCreate() override;
};

}
