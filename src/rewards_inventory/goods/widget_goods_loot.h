// A currency in menus: its icon, and its amount, which can count up or down to a new value.
#pragma once

#include "engine/motion/tween.h"
#include "gamedata/loot_database.h"
#include "model/goods_item.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetGoodsLoot : public OrvelWidget {
public:
    // How the number changes. These are flags: Berp makes it pop, Lerp makes it count.
    enum class AnimType : uint8_t { None = 0, Berp = 1, Lerp = 2 };

    // If config is null, there is no icon. CreateInventory and CreateIcon also log a warning.
    static WidgetGoodsLoot& CreateInventory(LootItem loot, const LootConfig* config);
    static WidgetGoodsLoot& CreateReward(const LootConfig* config, int amount);
    static WidgetGoodsLoot& CreateRewardCompact(const GoodsItem& item);
    static WidgetGoodsLoot& CreateIcon(const LootConfig* config);

    OrvelWidget* ParticlePivot() const { return _icon; } // where flying coins arrive; may be null
    void SetLabel(int amount);
    void SetLabelStyle(StyleRef style);
    void RefreshLoot(LootItem newInventory, bool isNews = true); // ignores other currencies; animates only if isNews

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
