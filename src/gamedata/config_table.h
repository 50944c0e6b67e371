// Base of the game data's tables: a list of rows that can be found by id or by the 16-bit hash of the id.
#pragma once

#include "common/crc.h"
#include "engine/log.h"

namespace tidewake {

class CSVData; // a sheet from data/; only the data build reads sheets

// Finds rows of any type by id or by the id's 16-bit hash. Not a template, because hash maps take long to compile.
class ConfigIndex {
public:
    explicit ConfigIndex(const char* tableName) : _tableName(tableName) {}

    void Clear();
    const void* Add(std::string_view id, const void* row); // returns the previous row with the same hash, if any
    const void* Find(std::string_view id) const;
    const void* Find(uint16_t hashedId) const;
    const void* FindOrWarn(std::string_view id, const char* idName) const;

private:
    template<class Rows, class Key> const void* Find(const Rows& rows, Key key) const;

    const char* _tableName;
    std::unordered_map<std::string_view, const void*> _byId;
    std::unordered_map<uint16_t, const void*> _byHashedId;
};

// A table of rows. Row is a struct with a field Id, ID or FilterID. Rows never move once they are read, so pointers to
// them are valid as long as the table.
template<class Row> class ConfigTable {
public:
    ConfigTable(const ConfigTable&) = delete;
    ConfigTable& operator=(const ConfigTable&) = delete;

    const char* GetConfigName() const { return _name; }
    const std::vector<Row>& GetConfigs() const { return _rows; } // in the order of the game data document

    template<class Visitor> void Fields(Visitor& field) { field(_rowsKey, _rows); }

    void AfterReading() {
        _index.Clear();
        for (const Row& row : _rows) { // if two rows have the same id, Find returns the later one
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
    bool IsHashed() const { return _isHashed; } // true if network messages identify the rows by hash

    // These two functions return null if there is no such row. They log a warning only if the whole table is empty.
    const Row* Find(std::string_view id) const { return static_cast<const Row*>(_index.Find(id)); }
    const Row* Find(uint16_t hashedId) const { return static_cast<const Row*>(_index.Find(hashedId)); }

protected:
    // name is the name of the table's sheet, and rowsKey is the JSON key of its list of rows.
    ConfigTable(const char* name, const char* rowsKey, bool isHashed = true)
        : _name(name)
        , _rowsKey(rowsKey)
        , _isHashed(isHashed)
        , _index(name) {}

    // Like Find, but also logs a warning if the table has rows, but none with this id.
    const Row* FindOrWarn(std::string_view id, const char* idName) const {
        return static_cast<const Row*>(_index.FindOrWarn(id, idName));
    }

    // Adds another id for a row. Call it after AfterReading, which clears the index.
    void AddAlias(std::string_view id, const Row& row) { _index.Add(id, &row); }

    std::vector<Row> _rows;

private:
    const char* _name;
    const char* _rowsKey;
    bool _isHashed;
    ConfigIndex _index;
};

}
