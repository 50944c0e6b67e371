// The player's baits: whether there is one to cast with, and what a cast costs.
#pragma once

#include "economy/goods/player_goods_manager.h"
#include "gamedata/bait_database.h"

namespace tidewake {

class Entity;
class EntityManager;

struct PlayerBaitEvents {
    Event<const BaitConfig&> BaitEquippedEvent; // another bait than before hangs on the own hook
    Event<const BaitItem&, int> BaitInventoryChangedEvent;
    Event<int> BaitMultiplierChangedEvent; // also when it is set to what it was
};

class PlayerBaitManager : public Tracked {
public:
    PlayerBaitManager(const BaitDatabase& baitDB, PlayerGoodsManager& goodsManager, EntityManager& entityManager);
    PlayerBaitEvents& Events() { return _events; }

    int BaitMultiplier() const { return _baitMultiplier; } // baits that a cast spends at most
    void SetBaitMultiplier(int value);
    BaitItem Get(uint16_t hashedId) const { return {hashedId, _goodsManager.Get(GoodsType::Bait, hashedId).Amount}; }
    bool HasEnoughToCast(uint16_t hashedId) const;
    int GetBaitCastCount(uint16_t hashedId) const;
    bool ConsumeBait(uint16_t hashedId); // what one cast spends
    const BaitConfig* GetCurrentBaitConfig() const { return _baitDB.GetConfigByHashedId(_currentBaitHashedID); }
    const BaitConfig&
    GetConfigByHashedId(uint16_t hashedId) const; // the plainest bait, with a warning, for an unknown one
    bool HasReachedMaxCapacity(uint16_t baitHashedId) const;

private:
    void OnGoodsChanged(const GoodsItem& item, int delta);
    void OnEntitySpawned(Entity& entity);

    const BaitDatabase& _baitDB;
    PlayerGoodsManager& _goodsManager;
    PlayerBaitEvents _events;
    int _baitMultiplier = 0; // until the server has told it
    uint16_t _currentBaitHashedID = 0;
};

}
