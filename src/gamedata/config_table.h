// What all tables of the game data share: rows as the document lists them, found by text id and by its 16-bit hash.
#pragma once

#include "common/crc.h"
#include "engine/log.h"

namespace tidewake {

class CSVData; // an authored sheet; only the data build reads those

// Finds rows of any type by text id and by its 16-bit hash. One type for all tables, as hash maps take long to compile.
class ConfigIndex {
public:
    explicit ConfigIndex(const char* tableName) : _tableName(tableName) {}

    void Clear();
    const void* Add(std::string_view id, const void* row); // answers which row its hash has found until now
    const void* Find(std::string_view id) const;
    const void* Find(uint16_t hashedId) const;
    const void* FindOrWarn(std::string_view id, const char* idName) const;

private:
    template<class Rows, class Key> const void* Find(const Rows& rows, Key key) const;

    const char* _tableName;
    std::unordered_map<std::string_view, const void*> _byId;
    std::unordered_map<uint16_t, const void*> _byHashedId;
};

// Row is a record with an Id, ID or FilterID. Rows stay where they are once read: keep pointers as long as the table.
template<class Row> class ConfigTable {
public:
    ConfigTable(const ConfigTable&) = delete;
    ConfigTable& operator=(const ConfigTable&) = delete;

    const char* GetConfigName() const { return _name; }
    const std::vector<Row>& GetConfigs() const { return _rows; } // as the document lists them

    template<class Visitor> void Fields(Visitor& field) { field(_rowsKey, _rows); }

    void AfterReading() {
        _index.Clear();
        for (const Row& row : _rows) { // of two equal ids the later row counts
            auto* other = static_cast<const Row*>(_index.Add(IdOf(row), &row));
            if (other && _isHashed)
                LogError("CRC16 collision in " + std::string(_name) + "Database between " + IdOf(row) + " and " +
                         IdOf(*other) + "!");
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
    const Row* Find(std::string_view id) const { return static_cast<const Row*>(_index.Find(id)); }
    const Row* Find(uint16_t hashedId) const { return static_cast<const Row*>(_index.Find(hashedId)); }

protected:
    // The name of its sheet, and of its list of rows in the document.
    ConfigTable(const char* name, const char* rowsKey, bool isHashed = true)
        : _name(name)
        , _rowsKey(rowsKey)
        , _isHashed(isHashed)
        , _index(name) {}

    // For the tables whose lookups also warn of a missing row.
    const Row* FindOrWarn(std::string_view id, const char* idName) const {
        return static_cast<const Row*>(_index.FindOrWarn(id, idName));
    }

    // One more id that finds a row; call it after reading.
    void AddAlias(std::string_view id, const Row& row) { _index.Add(id, &row); }

    std::vector<Row> _rows;

private:
    const char* _name;
    const char* _rowsKey;
    bool _isHashed;
    ConfigIndex _index;
};

}
