// The player's currencies and their limits.
#pragma once

#include "economy/goods/player_goods_manager.h"
#include "gamedata/loot_database.h"

namespace tidewake {

class PlayerLootManager {
public:
    PlayerLootManager(const LootDatabase& lootDB, const PlayerGoodsManager& goodsManager)
        : _lootDB(lootDB)
        , _goodsManager(goodsManager) {}

    const LootConfig* GetConfig(LootID lootId) const { return _lootDB.GetConfig(lootId); }
    bool HasReachedMaxCapacity(LootID lootId) const {
        const LootConfig* config = GetConfig(lootId);
        return config && _goodsManager.GetLoot(lootId).Amount >= config->MaxCapacity;
    }

private:
    const LootDatabase& _lootDB;
    const PlayerGoodsManager& _goodsManager;
};

}
