#include "data/authoring/data_build.h"

#include "data/authoring/data_check.h"
#include "data/authoring/text_sheets.h"
#include "engine/device/files.h"

#include <filesystem>

namespace tidewake {

namespace {

// While a table is built, turns the errors that it logs into faults of its sheet.
class TableErrors : public LogHandler {
public:
    TableErrors(std::string file, std::vector<std::string>& faults)
        : _file(std::move(file))
        , _faults(faults)
        , _before(SetLogHandler(*this)) {}
    ~TableErrors() override { SetLogHandler(_before); }
    void Log(LogLevel level, std::string_view text) override {
        if (level == LogLevel::Error)
            _faults.push_back(_file + ": " + std::string(text));
        else
            _before.Log(level, text);
    }

private:
    std::string _file;
    std::vector<std::string>& _faults;
    LogHandler& _before;
};

template<class Visit> void ForEachTable(GameDatabases& databases, Visit visit) {
    auto field = [&](const char*, auto& table) { visit(table); };
    databases.Fields(field);
}

}

SheetTexts ReadSheets(const std::string& folder) {
    SheetTexts sheets;
    for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".tsv")
            sheets[entry.path().filename()] = Files::Read(entry.path()).value_or("");
    return sheets;
}

std::vector<std::string> BuildGameData(const SheetTexts& texts, GameDatabases& databases, ServerRules& serverRules) {
    std::vector<std::string> faults;
    Sheets sheets;
    auto open = [&](const std::string& name) -> CSVData* {
        auto text = texts.find(name + ".tsv");
        if (text == texts.end()) {
            faults.push_back(name + ".tsv: the sheet is missing");
            return nullptr;
        }
        CSVData sheet(text->second, '\t', text->first);
        if (!sheet.Errors().empty()) { // the sheet has been read only up to this error
            faults.push_back(sheet.Errors()[0]);
            return nullptr;
        }
        sheet.Expand();
        return &sheets.emplace(name, std::move(sheet)).first->second;
    };

    ForEachTable(databases, [&](auto& table) {
        if constexpr (requires(const CSVData& sheet) { table.ParseConfig(sheet); }) {
            TableErrors errors(std::string(table.GetConfigName()) + ".tsv", faults);
            if (CSVData* sheet = open(table.GetConfigName())) table.ParseConfig(*sheet);
        }
    });
    if (std::ranges::all_of(ServerRules::SHEETS, open)) serverRules.ParseConfig(sheets);
    bool areRead = faults.empty();
    for (auto& [name, sheet] : sheets) {
        if (areRead) sheet.RefuseUnread();
        faults.insert(faults.end(), sheet.Errors().begin(), sheet.Errors().end());
    }
    if (!faults.empty()) return faults; // checking incomplete tables would only add misleading faults

    ForEachTable(databases, [&](auto& table) {
        if constexpr (requires { table.Generate(); }) {
            TableErrors errors(std::string(table.GetConfigName()) + ".tsv", faults);
            table.Generate();
        }
    });
    CheckIds(databases, sheets, faults);
    if (!faults.empty()) return faults;

    ForEachTable(databases, [](auto& table) {
        if constexpr (requires { table.AfterReading(); }) table.AfterReading();
    });
    CheckContent(databases, serverRules, sheets, faults);

    std::vector<StringConfig> strings = ReadTexts(texts, TextKeys(databases, serverRules, sheets), faults);
    ForEachTable(databases, [&](auto& table) {
        if constexpr (std::is_same_v<std::remove_reference_t<decltype(table)>, StringDatabase>) {
            auto fill = [&](const char*, auto& rows) { rows = std::move(strings); };
            table.Fields(fill);
            table.AfterReading();
        }
    });
    return faults;
}

}
