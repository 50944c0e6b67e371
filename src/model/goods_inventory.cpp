#include "model/goods_inventory.h"

namespace tidewake {

static int Limited(int64_t amount) { return int(std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX)); }

GoodsInventory GoodsInventory::Of(std::initializer_list<std::optional<GoodsItem>> items) {
    GoodsInventory inventory;
    for (const auto& item : items)
        if (item) inventory.Add(*item);
    return inventory;
}

int& GoodsInventory::Entry(GoodsType goodsType, uint16_t id) {
    size_t place = _items.size(); // where to insert a new entry: after the last entry of its type
    for (size_t i = 0; i < _items.size(); ++i) {
        if (_items[i].GoodsType != goodsType) continue;
        if (_items[i].ID == id) return _items[i].Amount;
        place = i + 1;
    }
    return _items.emplace(_items.begin() + long(place), goodsType, id, 0)->Amount;
}

void GoodsInventory::Add(const GoodsItem& item) {
    int& amount = Entry(item.GoodsType, item.ID);
    amount = Limited(int64_t(amount) + item.Amount);
}

void GoodsInventory::Remove(const GoodsItem& item) {
    int& amount = Entry(item.GoodsType, item.ID);
    amount = std::max(0, Limited(int64_t(amount) - item.Amount));
}

void GoodsInventory::Set(const GoodsItem& item) { Entry(item.GoodsType, item.ID) = item.Amount; }

GoodsItem GoodsInventory::Get(GoodsType goodsType, uint16_t id) const {
    for (const GoodsItem& item : _items)
        if (item.GoodsType == goodsType && item.ID == id) return item;
    return {goodsType, id, 0};
}

bool GoodsInventory::HasInventory(const GoodsInventory& goodsInventory) const {
    return std::ranges::all_of(goodsInventory, [this](const GoodsItem& item) { return HasItem(item); });
}

// AddInventory and RemoveInventory loop over a copy, because the given inventory may be this object itself.
void GoodsInventory::AddInventory(const GoodsInventory& inventory) {
    for (const GoodsItem& item : inventory.AsList()) Add(item);
}

void GoodsInventory::RemoveInventory(const GoodsInventory& inventory) {
    for (const GoodsItem& item : inventory.AsList()) Remove(item);
}

GoodsInventory GoodsInventory::Filter(GoodsType goodsType) const {
    GoodsInventory filtered;
    std::ranges::copy_if(_items, std::back_inserter(filtered._items),
                         [=](auto& item) { return item.GoodsType == goodsType; });
    return filtered;
}

int GoodsInventory::Count() const {
    return int(std::ranges::count_if(_items, [](const GoodsItem& item) { return item.Amount > 0; }));
}

std::string GoodsInventory::ToString() const {
    std::string text = "[GoodsInventory:";
    for (const GoodsItem& item : _items) text += "\n" + item.ToString();
    return text + "]";
}

}
