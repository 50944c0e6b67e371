// What the player holds. The server's word is final; between two of them the client books costs and rewards itself, so
// that screens answer at once.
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

    const GoodsInventory& Inventory() const { return _inventory; }
    GoodsItem Get(GoodsType goodsType, uint16_t id) const { return _inventory.Get(goodsType, id); }
    LootItem GetLoot(LootID lootID) const { return {lootID, Get(GoodsType::Loot, uint16_t(lootID)).Amount}; }
    bool CanExpense(const GoodsInventory& cost) const { return _inventory.HasInventory(cost); }
    GoodsInventory FilterGoodsType(GoodsType goodsType) const { return _inventory.Filter(goodsType); }
    int GoodsTypeCount(GoodsType goodsType) const { return _inventory.CountOfGoodsType(goodsType); }
    bool IsReady(GoodsType goodsType) const { return _firstSyncDoneGoodTypes.contains(goodsType); }

    bool DoTransaction(const GoodsInventory& cost,
                       const GoodsInventory& reward); // false, and nothing, when it is short
    void OnGoodsInventoryUpdate(const NetworkMessageGoodsInventoryUpdate& message);

private:
    void Sync(const GoodsItem& item);
    void Tell(const GoodsItem& item, int delta);

    GoodsInventory _inventory;
    std::set<GoodsType> _firstSyncDoneGoodTypes;
    PlayerGoodsEvents _events;
};

}
