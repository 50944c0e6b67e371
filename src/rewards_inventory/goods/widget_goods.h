// One thing that a player can hold, as menus show it: a square tile with its amount, a line "+ icon amount" in lists of
// small rewards, or the bare icon. What has no row in its table makes an empty widget.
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
    void SetIconMargin(SizeRef margin); // of a tile
    void SetRarityLabelMargin(SizeRef horizontal, SizeRef vertical);
    void SetAmountLabelMargin(SizeRef horizontal, SizeRef vertical);

protected:
    // Where a kind of goods differs from the others
    struct Look {
        float CountMargin = 0.5f;                    // at the sides, in layout units
        float CompactPlus = 2, CompactMargin = 0.2f; // weights
    };

    template<class T> static T& New(uint16_t hashedId = 0);
    void MakeTile(const Look& look, const std::string& icon, Rarity rarity, const std::string& amount);
    void MakeCompact(const Look& look, const std::string& icon, int amount);
    void MakeIconWithAmount(const std::string& icon, std::optional<int> amount);
    OrvelIcon& MakeIcon(const std::string& icon, SizeRef margin);
    void SetAmount(const std::string& amount);

    uint16_t _hashedId = 0;
    OrvelLabel *_countLabel = nullptr, *_rarityLabel = nullptr;
};

class WidgetGoodsBait : public WidgetGoods {
public:
    static WidgetGoodsBait& CreateInventory(BaitItem bait, const BaitConfig* config);
    static WidgetGoodsBait& CreateReward(const BaitConfig* config, int amount);
    static WidgetGoodsBait& CreateRewardCompact(const BaitConfig* config, const GoodsItem& item);
    static WidgetGoodsBait& CreateIcon(const BaitConfig* config, std::optional<int> amount = {});
    void UpdateBait(BaitItem bait); // when it is the one shown

private:
    bool _isInfinite = false;
};

class WidgetGoodsPowerUp : public WidgetGoods {
public:
    static WidgetGoodsPowerUp& CreateInventory(const GoodsItem& item, const PowerUpConfig* config);
    static WidgetGoodsPowerUp& CreateReward(const PowerUpConfig* config, int amount);
    static WidgetGoodsPowerUp& CreateRewardCompact(const PowerUpConfig* config, const GoodsItem& item);
    static WidgetGoodsPowerUp& CreateIcon(const PowerUpConfig* config, std::optional<int> amount = {});
    void UpdateGoods(const GoodsItem& item); // when it is the one shown
};

class WidgetGoodsChest : public WidgetGoods {
public:
    static WidgetGoodsChest& CreateReward(const ChestConfig* config, int amount); // one chest has no number
    static WidgetGoodsChest& CreateRewardCompact(const ChestConfig* config, const GoodsItem& item);
    static WidgetGoodsChest& CreateIcon(const ChestConfig* config, std::optional<int> amount = {});
};

class WidgetGoodsGear : public WidgetGoods {
public:
    static WidgetGoodsGear& CreateInventory(const GearConfig* config, bool isOwned); // dark until it is owned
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
