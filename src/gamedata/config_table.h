// What all tables of the game data share: rows as the document lists them, found by text id and by its 16-bit hash.
#pragma once

#include "common/crc.h"
#include "engine/log.h"

namespace tidewake {

class CSVData; // an authored sheet; only the data build reads those

// Row is a record with an Id, ID or FilterID. Rows stay where they are once read: keep pointers as long as the table.
template<class Row> class ConfigTable {
public:
    ConfigTable(const ConfigTable&) = delete;
    ConfigTable& operator=(const ConfigTable&) = delete;

    const char* GetConfigName() const { return _name; }
    const std::vector<Row>& GetConfigs() const { return _rows; } // as the document lists them

    template<class Visitor> void Fields(Visitor& field) { field(_rowsKey, _rows); }

    void AfterReading() {
        _indexById.clear();
        _indexByHashedId.clear();
        for (const Row& row : _rows) { // of two equal ids the later row counts
            _indexById[IdOf(row)] = &row;
            const Row*& place = _indexByHashedId[CRC::CRC16(IdOf(row))];
            if (place && _isHashed)
                LogError("CRC16 collision in " + std::string(_name) + "Database between " + IdOf(row) + " and " +
                         IdOf(*place) + "!");
            place = &row;
        }
    }

    static const std::string& IdOf(const Row& row) {
        if constexpr (requires { row.Id; })
            return row.Id;
        else if constexpr (requires { row.ID; })
            return row.ID;
        else
            return row.FilterID;
    }
    bool IsHashed() const { return _isHashed; } // messages name its rows by their hash

    // Nothing when there is no such row; a warning only when there are no rows at all.
    const Row* Find(std::string_view id) const { return Find(_indexById, id); }
    const Row* Find(uint16_t hashedId) const { return Find(_indexByHashedId, hashedId); }

protected:
    // The name of its sheet, and of its list of rows in the document.
    ConfigTable(const char* name, const char* rowsKey, bool isHashed = true)
        : _name(name)
        , _rowsKey(rowsKey)
        , _isHashed(isHashed) {}

    // For the tables whose lookups also warn of a missing row.
    const Row* FindOrWarn(std::string_view id, const char* idName) const {
        const Row* row = Find(id);
        if (!row && !_rows.empty())
            LogWarning(std::string(_name) + " Database doesn't have configuration for " + idName + ": " +
                       std::string(id));
        return row;
    }

    // One more id that finds a row; call it after reading.
    void AddAlias(std::string_view id, const Row& row) { _indexById[id] = _indexByHashedId[CRC::CRC16(id)] = &row; }

    std::vector<Row> _rows;

private:
    template<class Index, class Key> const Row* Find(const Index& index, Key key) const {
        if (index.empty()) LogWarning(std::string(_name) + "Database hasn't been parsed yet");
        auto found = index.find(key);
        return found == index.end() ? nullptr : found->second;
    }

    const char* _name;
    const char* _rowsKey;
    bool _isHashed;
    std::unordered_map<std::string_view, const Row*> _indexById;
    std::unordered_map<uint16_t, const Row*> _indexByHashedId;
};

}
