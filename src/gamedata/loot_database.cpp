#include "gamedata/loot_database.h"

#include "common/enum_util.h"

namespace tidewake {

std::string LootConfig::Name(const char* before, const char* behind) const {
    return before + std::string(EnumUtil::Name(Id)) + behind;
}

const LootConfig* LootDatabase::GetConfig(LootID lootId) const {
    if (_lootConfig.empty()) LogWarning("LootDatabase hasn't been parsed yet");
    auto found = std::find_if(_lootConfig.rbegin(), _lootConfig.rend(), [&](auto& loot) { return loot.Id == lootId; });
    return found == _lootConfig.rend() ? nullptr : &*found;
}

}
