// What the player holds. The server's word is final; between two of them the client books costs and rewards itself, so
// that screens answer at once.
//
// A reward is the player's as soon as the server grants it, and pays for things, as it does there. It is counted here
// when its screen has been seen.
#pragma once

#include "engine/event.h"
#include "model/goods_inventory.h"

#include <set>

namespace tidewake {

struct NetworkMessageGoodsInventoryUpdate;

struct PlayerGoodsEvents {
    Event<const GoodsItem&, int> GoodsInventoryChangedEvent; // the entry as it is now, and by how much it changed
    Event<const LootItem&, int> LootInventoryChangedEvent;   // the same again, for currencies alone
    Event<GoodsType> GoodsInventoryReadyEvent;               // the server has told this type for the first time
};

class PlayerGoodsManager {
public:
    PlayerGoodsEvents& Events() { return _events; }

    GoodsItem Get(GoodsType goodsType, uint16_t id) const;
    const GoodsInventory& Granted() const { return _inventory; } // also what still waits for its screen
    LootItem GetLoot(LootID lootID) const { return {lootID, Get(GoodsType::Loot, uint16_t(lootID)).Amount}; }
    bool CanExpense(const GoodsInventory& cost) const { return _inventory.HasInventory(cost); }
    GoodsInventory FilterGoodsType(GoodsType goodsType) const;
    int GoodsTypeCount(GoodsType goodsType) const { return FilterGoodsType(goodsType).Count(); }
    bool IsReady(GoodsType goodsType) const { return _firstSyncDoneGoodTypes.contains(goodsType); }

    bool DoTransaction(const GoodsInventory& cost,
                       const GoodsInventory& reward); // false, and nothing, when it is short
    void Grant(const GoodsInventory& reward);
    void Show(const GoodsInventory& reward); // which was granted before
    void OnGoodsInventoryUpdate(const NetworkMessageGoodsInventoryUpdate& message);

private:
    void Sync(const GoodsItem& item);
    void Tell(const GoodsItem& item, int delta);

    GoodsInventory _inventory, _unseen; // all, and what of it still waits for its screen
    std::set<GoodsType> _firstSyncDoneGoodTypes;
    PlayerGoodsEvents _events;
};

}
