// The player's baits: how many there are, and how many a cast uses up.
#pragma once

#include "economy/goods/player_goods_manager.h"
#include "gamedata/bait_database.h"

namespace tidewake {

class Entity;
class EntityManager;

struct PlayerBaitEvents {
    Event<const BaitConfig&> BaitEquippedEvent; // the player's hook now has a different bait
    Event<const BaitItem&, int> BaitInventoryChangedEvent;
    Event<int> BaitMultiplierChangedEvent; // raised even if the value stays the same
};

class PlayerBaitManager : public Tracked {
public:
    PlayerBaitManager(const BaitDatabase& baitDB, PlayerGoodsManager& goodsManager, EntityManager& entityManager);
    PlayerBaitEvents& Events() { return _events; }

    int BaitMultiplier() const { return _baitMultiplier; } // the most baits that one cast uses up
    void SetBaitMultiplier(int value);
    BaitItem Get(uint16_t hashedId) const { return {hashedId, _goodsManager.Get(GoodsType::Bait, hashedId).Amount}; }
    bool HasEnoughToCast(uint16_t hashedId) const;
    int GetBaitCastCount(uint16_t hashedId) const;
    bool ConsumeBait(uint16_t hashedId); // deducts the baits for one cast; false if the bait is unknown
    const BaitConfig* GetCurrentBaitConfig() const { return _baitDB.GetConfigByHashedId(_currentBaitHashedID); }
    // For an unknown bait, logs a warning and returns the default bait.
    const BaitConfig& GetConfigByHashedId(uint16_t hashedId) const;
    bool HasReachedMaxCapacity(uint16_t baitHashedId) const;

private:
    void OnGoodsChanged(const GoodsItem& item, int delta);
    void OnEntitySpawned(Entity& entity);

    const BaitDatabase& _baitDB;
    PlayerGoodsManager& _goodsManager;
    PlayerBaitEvents _events;
    int _baitMultiplier = 0; // 0 until the server has sent it
    uint16_t _currentBaitHashedID = 0;
};

}
