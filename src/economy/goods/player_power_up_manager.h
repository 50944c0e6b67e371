// The player's power-ups, and the table that describes them.
#pragma once

#include "economy/goods/player_goods_manager.h"
#include "gamedata/power_up_database.h"

namespace tidewake {

struct PlayerPowerUpEvents {
    Event<const GoodsItem&, int> PowerUpInventoryChangedEvent; // passes the new amount and the change
};

class PlayerPowerUpManager : public Tracked {
public:
    PlayerPowerUpManager(const PowerUpDatabase& powerUpDatabase, PlayerGoodsManager& goodsManager)
        : _powerUpDatabase(powerUpDatabase)
        , _goodsManager(goodsManager) {
        goodsManager.Events().GoodsInventoryChangedEvent.Join(*this, [this](const GoodsItem& item, int delta) {
            if (item.GoodsType == GoodsType::PowerUp) _events.PowerUpInventoryChangedEvent.Raise(Get(item.ID), delta);
        });
    }
    PlayerPowerUpEvents& Events() { return _events; }

    GoodsItem Get(uint16_t hashedId) const { return _goodsManager.Get(GoodsType::PowerUp, hashedId); }
    bool HasEnoughToUse(uint16_t hashedId) const { return Get(hashedId).Amount > 0; }
    const PowerUpConfig* GetConfigByHashedId(uint16_t hashedId) const {
        return _powerUpDatabase.GetConfigByHashedId(hashedId);
    }
    const std::vector<PowerUpConfig>& GetConfigs() const { return _powerUpDatabase.GetConfigs(); }
    bool HasReachedMaxCapacity(uint16_t hashedId) const {
        const PowerUpConfig* config = GetConfigByHashedId(hashedId);
        return config && Get(hashedId).Amount >= config->MaxCapacity;
    }

private:
    const PowerUpDatabase& _powerUpDatabase;
    PlayerGoodsManager& _goodsManager;
    PlayerPowerUpEvents _events;
};

}
