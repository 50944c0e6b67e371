// Goods as menus show them: a square tile with the amount, a line "+ icon amount" in compact lists of rewards, or only
// the icon. If the game data doesn't contain the goods, the widget is empty.
#pragma once

#include "gamedata/bait_database.h"
#include "gamedata/chest_database.h"
#include "gamedata/gear_database.h"
#include "gamedata/power_up_database.h"
#include "model/goods_item.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetGoods : public OrvelWidget {
public:
    uint16_t HashedId() const { return _hashedId; }
    void RemoveIconBackground();
    void RemoveAllButIcon();
    void SetIconMargin(SizeRef margin); // for tiles, not for compact lines
    void SetRarityLabelMargin(SizeRef horizontal, SizeRef vertical);
    void SetAmountLabelMargin(SizeRef horizontal, SizeRef vertical);

protected:
    // Sizes that differ between the kinds of goods
    struct Look {
        float CountMargin = 0.5f; // to the left and right of the amount, in layout units
        // Fluid sizes in a compact line: the width of the "+", and the margin around the icon
        float CompactPlus = 2, CompactMargin = 0.2f;
    };

    template<class T> static T& New(uint16_t hashedId = 0);
    void MakeTile(const Look& look, const std::string& icon, Rarity rarity, const std::string& amount);
    void MakeCompact(const Look& look, const std::string& icon, int amount);
    void MakeIconWithAmount(const std::string& icon, std::optional<int> amount);
    OrvelIcon& MakeIcon(const std::string& icon, SizeRef margin);
    void SetAmount(const std::string& amount);

    uint16_t _hashedId = 0;
    OrvelWidget *_rarityLight = nullptr, *_tileIcon = nullptr;
    OrvelLabel *_countLabel = nullptr, *_rarityLabel = nullptr;
};

class WidgetGoodsBait : public WidgetGoods {
public:
    static WidgetGoodsBait& CreateInventory(BaitItem bait, const BaitConfig* config);
    static WidgetGoodsBait& CreateReward(const BaitConfig* config, int amount);
    static WidgetGoodsBait& CreateRewardCompact(const BaitConfig* config, const GoodsItem& item);
    static WidgetGoodsBait& CreateIcon(const BaitConfig* config, std::optional<int> amount = {});
    void UpdateBait(BaitItem bait); // does nothing if the widget shows another bait

private:
    bool _isInfinite = false;
};

class WidgetGoodsPowerUp : public WidgetGoods {
public:
    static WidgetGoodsPowerUp& CreateInventory(const GoodsItem& item, const PowerUpConfig* config);
    static WidgetGoodsPowerUp& CreateReward(const PowerUpConfig* config, int amount);
    static WidgetGoodsPowerUp& CreateRewardCompact(const PowerUpConfig* config, const GoodsItem& item);
    static WidgetGoodsPowerUp& CreateIcon(const PowerUpConfig* config, std::optional<int> amount = {});
    void UpdateGoods(const GoodsItem& item); // does nothing if the widget shows another power-up
};

class WidgetGoodsChest : public WidgetGoods {
public:
    static WidgetGoodsChest& CreateReward(const ChestConfig* config, int amount); // a single chest shows no number
    static WidgetGoodsChest& CreateRewardCompact(const ChestConfig* config, const GoodsItem& item);
    static WidgetGoodsChest& CreateIcon(const ChestConfig* config, std::optional<int> amount = {});
};

class WidgetGoodsGear : public WidgetGoods {
public:
    // If the player doesn't own the gear, the picture is dark.
    static WidgetGoodsGear& CreateInventory(const GearConfig* config, bool isOwned);
    static WidgetGoodsGear& CreateReward(const GearConfig* config, int amount);
    static WidgetGoodsGear& CreateRewardCompact(const GearConfig* config, const GoodsItem& item);
    static WidgetGoodsGear& CreateIcon(const GearConfig* config);
};

// The VIP pass
class WidgetGoodsLicense : public WidgetGoods {
public:
    static WidgetGoodsLicense& CreateInventory(bool isOwned);
    static WidgetGoodsLicense& CreateReward(int amount);
    static WidgetGoodsLicense& CreateRewardCompact(const GoodsItem& item);
    static WidgetGoodsLicense& CreateIcon();
};

}
