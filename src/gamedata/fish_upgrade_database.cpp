#include "gamedata/fish_upgrade_database.h"

namespace tidewake {

const FishUpgradeConfig* FishUpgradeDatabase::GetConfig(std::string_view fishId, Rarity rarity) const {
    const FishUpgradeConfig *own = nullptr, *shared = nullptr;
    bool anyShared = false;
    for (const FishUpgradeConfig& config : _fishUpgradeConfig) {
        anyShared |= config.FishID.empty();
        if (config.FishID.empty() ? config.Rarity == rarity : config.FishID == fishId)
            (config.FishID.empty() ? shared : own) = &config;
    }
    if (own) return own;
    if (!anyShared) LogWarning("FishUpgradeDatabase hasn't been parsed yet");
    return shared;
}

}
