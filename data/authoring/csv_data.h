// A parsed authoring sheet. Cells are found by row number and column name. A faulty cell doesn't stop the build: it is
// read as a default value, and the error is kept with its file, line and reason, so that one build reports all errors.
#pragma once

#include "common/enum_util.h"
#include "data/authoring/formula.h"
#include "model/goods_item.h"

namespace tidewake {

class CSVData {
public:
    CSVData(std::string_view text, char split, std::string file = "sheet");

    int Count() const { return int(_data.size()); } // rows, not counting the column names
    const std::vector<std::string>& Indexes() const { return _columns; }
    bool HasField(std::string_view field) const { return Column(field) >= 0; }

    std::string GetString(int line, std::string_view field) const;
    std::vector<std::string> GetListString(int line, std::string_view field, char delimiter = ',') const;
    int GetInt(int line, std::string_view field) const;
    std::vector<int> GetListInt(int line, std::string_view field, char delimiter = ',') const;
    float GetFloat(int line, std::string_view field) const;
    bool GetBool(int line, std::string_view field) const; // an empty cell is false
    bool TryGetBool(int line, std::string_view field, bool def) const;

    // Returns the enumerator that the cell gives by name or number. An empty cell gives the default.
    template<class T> T GetEnum(int line, std::string_view field, T def) const {
        std::string cell = GetString(line, field);
        return cell.empty() ? def : EnumOf(line, field, cell, def);
    }
    template<class T> std::vector<T> GetListEnum(int line, std::string_view field) const {
        std::vector<T> list;
        for (const std::string& part : GetListString(line, field)) list.push_back(EnumOf(line, field, part, T()));
        return list;
    }

    // Reads the id of a row in another table. Once all tables are read, the build checks that this row exists.
    std::string GetReference(int line, std::string_view field, const char* table) const;
    std::string GetReferenceIfAny(int line, std::string_view field, const char* table) const; // the cell may be empty
    std::vector<std::string> GetReferences(int line, std::string_view field, const char* table) const; // a list of ids
    // Reads goods from three columns: for the field "Cost" these are CostGoodsType, CostGoodsId and CostAmount. Returns
    // nullopt if the type is empty.
    std::optional<GoodsItem> GetGoods(int line, const std::string& field) const;

    struct Reference {
        std::string Place, Table, Id;
    };
    const std::vector<Reference>& References() const { return _references; }

    // Returns where a row is, for error messages: "Fish.tsv:12".
    std::string Place(int line) const;
    void AddError(int line, const std::string& reason) const { _errors.push_back(Place(line) + ": " + reason); }
    const std::vector<std::string>& Errors() const { return _errors; }
    void RefuseUnread() const; // reports columns that neither the table nor a formula has read, except "Note"

    // Replaces each row that contains a range such as 2..70 with one row per number, and formulas with their values.
    void Expand();

private:
    struct Row {
        int Line; // in the file, from 1
        std::vector<std::string> Cells;
    };

    template<class T> T EnumOf(int line, std::string_view field, const std::string& text, T def) const {
        T value = EnumUtil::Parse(text, def, false);
        if (EnumUtil::Name(value) != text && std::to_string(int(value)) != text)
            AddError(line, "unknown value '" + text + "' in column " + std::string(field));
        return value;
    }

    int Column(std::string_view field) const;
    template<class T> std::optional<T> Parsed(int line, std::string_view field) const;
    template<class T> T Required(int line, std::string_view field, const char* kind) const;

    std::string _file;
    std::vector<std::string> _columns;
    std::vector<Row> _data;
    mutable std::vector<bool> _isRead; // per column
    mutable std::vector<std::string> _errors;
    mutable std::vector<Reference> _references;
};

}
