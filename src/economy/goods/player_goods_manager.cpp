#include "economy/goods/player_goods_manager.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "protocol/goods_messages.h"

namespace tidewake {

GoodsItem PlayerGoodsManager::Get(GoodsType goodsType, uint16_t id) const {
    GoodsItem item = _inventory.Get(goodsType, id);
    item.Amount = std::max(0, item.Amount - _unseen.Get(goodsType, id).Amount);
    return item;
}

GoodsInventory PlayerGoodsManager::FilterGoodsType(GoodsType goodsType) const {
    GoodsInventory goods = _inventory.Filter(goodsType);
    goods.RemoveInventory(_unseen.Filter(goodsType));
    return goods;
}

void PlayerGoodsManager::RaiseChange(const GoodsItem& item, int delta) {
    _events.GoodsInventoryChangedEvent.Raise(item, delta);
    if (item.GoodsType == GoodsType::Loot)
        _events.LootInventoryChangedEvent.Raise({LootID(item.ID), item.Amount}, delta);
}

bool PlayerGoodsManager::DoTransaction(const GoodsInventory& cost, const GoodsInventory& reward) {
    if (!CanExpense(cost)) return false;
    _inventory.RemoveInventory(cost);
    _inventory.AddInventory(reward);
    for (const GoodsItem& item : cost) RaiseChange(Get(item.GoodsType, item.ID), -item.Amount);
    for (const GoodsItem& item : reward) RaiseChange(Get(item.GoodsType, item.ID), item.Amount);
    return true;
}

void PlayerGoodsManager::Grant(const GoodsInventory& reward) {
    _inventory.AddInventory(reward);
    _unseen.AddInventory(reward);
}

void PlayerGoodsManager::Show(const GoodsInventory& reward) {
    _unseen.RemoveInventory(reward);
    for (const GoodsItem& item : reward) RaiseChange(Get(item.GoodsType, item.ID), item.Amount);
}

void PlayerGoodsManager::OnGoodsInventoryUpdate(const NetworkMessageGoodsInventoryUpdate& message) {
    bool isFirst = !IsReady(message.Type);
    for (const GoodsItem& item : message.Inventory) Sync(item);
    _firstSyncDoneGoodTypes.insert(message.Type);
    if (isFirst) _events.GoodsInventoryReadyEvent.Raise(message.Type);
}

void PlayerGoodsManager::Sync(const GoodsItem& item) {
    if (item.Amount < 0) return;
    int before = Get(item.GoodsType, item.ID).Amount;
    _inventory.Set(item);
    GoodsItem now = Get(item.GoodsType, item.ID);
    int delta = IsReady(item.GoodsType) ? now.Amount - before : 0;
    if (delta)
        LogInformation(
            FormatText("sync for {0}/{1} has a delta of {2}", {EnumUtil::Name(item.GoodsType), item.ID, delta}));
    RaiseChange(now, delta);
}

}
