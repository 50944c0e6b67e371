// Everything a menu needs to show any goods without knowing their kind: widgets, names, descriptions and prices.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_widget.h"

namespace tidewake {

class GameDatabases;
class GameMenuContext;
class WidgetReward;

struct WidgetGoodsHelper {
    // Creates a picture that can fly to the HUD.
    static WidgetReward& CreateReward(GameMenuContext& context, const GoodsItem& goodsItem);
    // Creates a line of the form "+ icon amount". For a single chest, creates only the icon.
    static OrvelWidget& CreateRewardCompact(const GameDatabases& db, const GoodsItem& goodsItem);
    static OrvelWidget& CreateIcon(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static OrvelWidget& CreateIconWithAmount(GameMenuContext& context, const GoodsItem& goods);
    // Shows how much the player has of these goods. Gear and the VIP pass have no amount: for them, isOwned says
    // whether the player has them.
    static OrvelWidget& CreateInventory(GameMenuContext& context, GoodsType goodsType, uint16_t id, bool isOwned);

    // Texts in the player's language, empty if there is none
    static std::string GetTitle(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static std::string GetDescription(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static std::string GetBuyText(GameMenuContext& context, bool isMaxCapacityReached, const ProductConfig& product);
};

struct MenuGoodsCostHelper {
    static std::string CostToString(const GoodsItem& cost, GameMenuContext& context);
};

}
