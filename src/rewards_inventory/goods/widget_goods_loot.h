// A currency in menus: its icon with an amount that counts up to what it has become.
#pragma once

#include "engine/motion/tween.h"
#include "gamedata/loot_database.h"
#include "model/goods_item.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetGoodsLoot : public OrvelWidget {
public:
    enum class AnimType : uint8_t { None = 0, Berp = 1, Lerp = 2 }; // flags: the number pops, and counts

    // Without a row there is a warning and no icon.
    static WidgetGoodsLoot& CreateInventory(LootItem loot, const LootConfig* config);
    static WidgetGoodsLoot& CreateReward(const LootConfig* config, int amount);
    static WidgetGoodsLoot& CreateRewardCompact(const GoodsItem& item);
    static WidgetGoodsLoot& CreateIcon(const LootConfig* config);

    OrvelWidget* ParticlePivot() const { return _icon; } // where flying coins arrive; may be none
    void SetLabel(int amount);
    void SetLabelStyle(StyleRef style);
    void RefreshLoot(LootItem newInventory, bool isNews = true); // when it is the one shown; only news are counted up

private:
    void AddIcon(const LootConfig* config, const std::string& warningDetail);

    OrvelIcon* _icon = nullptr;
    OrvelLabel* _label = nullptr;
    LootItem _loot;
    AnimType _labelAnimType = AnimType::None;
    int _displayedAmount = 0;
    Tween _amountTweener;
};

}
