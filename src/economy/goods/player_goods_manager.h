// What the player owns. The server decides, but until its next update the client applies costs and rewards itself, so
// that screens react at once.
//
// The player owns a granted reward at once and can spend it, as on the server. But Get and the events include the
// reward only after the player has seen it on a screen.
#pragma once

#include "engine/event.h"
#include "model/goods_inventory.h"

#include <set>

namespace tidewake {

struct NetworkMessageGoodsInventoryUpdate;

struct PlayerGoodsEvents {
    Event<const GoodsItem&, int> GoodsInventoryChangedEvent; // passes the new amount and the change
    Event<const LootItem&, int> LootInventoryChangedEvent;   // the same event, but only for currencies
    Event<GoodsType> GoodsInventoryReadyEvent;               // raised when the server first sends goods of this type
};

class PlayerGoodsManager {
public:
    PlayerGoodsEvents& Events() { return _events; }

    GoodsItem Get(GoodsType goodsType, uint16_t id) const;
    const GoodsInventory& Granted() const { return _inventory; } // includes rewards that haven't been shown yet
    LootItem GetLoot(LootID lootID) const { return {lootID, Get(GoodsType::Loot, uint16_t(lootID)).Amount}; }
    bool CanExpense(const GoodsInventory& cost) const { return _inventory.HasInventory(cost); }
    GoodsInventory FilterGoodsType(GoodsType goodsType) const;
    int GoodsTypeCount(GoodsType goodsType) const { return FilterGoodsType(goodsType).Count(); }
    bool IsReady(GoodsType goodsType) const { return _firstSyncDoneGoodTypes.contains(goodsType); }

    // Does nothing and returns false if the player can't afford the cost.
    bool DoTransaction(const GoodsInventory& cost, const GoodsInventory& reward);
    void Grant(const GoodsInventory& reward);
    // Call this once the player has seen a granted reward on a screen, so that Get and the events include the reward.
    void Show(const GoodsInventory& reward);
    void OnGoodsInventoryUpdate(const NetworkMessageGoodsInventoryUpdate& message);

private:
    void Sync(const GoodsItem& item);
    void RaiseChange(const GoodsItem& item, int delta);

    GoodsInventory _inventory, _unseen; // all goods, and the part of them that hasn't been shown yet
    std::set<GoodsType> _firstSyncDoneGoodTypes;
    PlayerGoodsEvents _events;
};

}
