// A set of goods: what a player owns, what something costs, or what a reward contains.
#pragma once

#include "model/goods_item.h"

namespace tidewake {

// Entries are grouped by type. A new type is added at the end, and a new id at the end of its type. Rewards and events
// follow this order. Entries are never deleted, even if their amount drops to 0.
class GoodsInventory {
public:
    GoodsInventory() = default;
    GoodsInventory(const GoodsItem& item) { Add(item); }
    GoodsInventory(const std::vector<GoodsItem>& items) {
        for (const GoodsItem& item : items) Add(item);
    }

    static GoodsInventory Of(std::initializer_list<std::optional<GoodsItem>> items); // skips null items

    void Add(const GoodsItem& item);
    void Remove(const GoodsItem& item); // the amount never drops below 0
    void Set(const GoodsItem& item);
    GoodsItem Get(GoodsType goodsType, uint16_t id) const; // amount 0 if there is none
    bool HasItem(const GoodsItem& item) const { return Get(item.GoodsType, item.ID).Amount >= item.Amount; }
    bool HasInventory(const GoodsInventory& goodsInventory) const;
    void AddInventory(const GoodsInventory& inventory);
    void RemoveInventory(const GoodsInventory& inventory);
    GoodsInventory Filter(GoodsType goodsType) const;

    // These functions count only entries with an amount above 0.
    int CountOfGoodsType(GoodsType goodsType) const { return Filter(goodsType).Count(); }
    int Count() const;
    bool IsEmpty() const { return Count() == 0; }

    std::vector<GoodsItem> AsList() const { return _items; }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }
    std::string ToString() const;

private:
    int& Entry(GoodsType goodsType, uint16_t id); // returns the amount; adds an entry if there is none

    std::vector<GoodsItem> _items;
};

}
