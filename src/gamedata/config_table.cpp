#include "gamedata/config_table.h"

namespace tidewake {

void ConfigIndex::Clear() {
    _byId.clear();
    _byHashedId.clear();
}

const void* ConfigIndex::Add(std::string_view id, const void* row) {
    _byId[id] = row;
    return std::exchange(_byHashedId[CRC::CRC16(id)], row);
}

template<class Rows, class Key> const void* ConfigIndex::Find(const Rows& rows, Key key) const {
    if (rows.empty()) LogWarning(std::string(_tableName) + "Database hasn't been parsed yet");
    auto found = rows.find(key);
    return found == rows.end() ? nullptr : found->second;
}
const void* ConfigIndex::Find(std::string_view id) const { return Find(_byId, id); }
const void* ConfigIndex::Find(uint16_t hashedId) const { return Find(_byHashedId, hashedId); }

const void* ConfigIndex::FindOrWarn(std::string_view id, const char* idName) const {
    const void* row = Find(id);
    if (!row && !_byId.empty())
        LogWarning(std::string(_tableName) + " Database doesn't have configuration for " + idName + ": " +
                   std::string(id));
    return row;
}

}
