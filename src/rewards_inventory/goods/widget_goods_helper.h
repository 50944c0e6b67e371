// Everything a menu needs to show any goods without knowing their kind: widgets, names, descriptions and prices.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_widget.h"

namespace tidewake {

class GameDatabases;
class GameMenuContext;
class WidgetReward;

struct WidgetGoodsHelper {
    static WidgetReward& CreateReward(GameMenuContext& context, const GoodsItem& goodsItem); // flies to its counter
    static OrvelWidget& CreateRewardCompact(const GameDatabases& db, const GoodsItem& goodsItem); // "+ icon amount"
    static OrvelWidget& CreateIcon(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static OrvelWidget& CreateIconWithAmount(GameMenuContext& context, const GoodsItem& goods);
    // What the player holds; isOwned matters for gear and the VIP pass alone.
    static OrvelWidget& CreateInventory(GameMenuContext& context, GoodsType goodsType, uint16_t id, bool isOwned);

    // In the player's language; empty for what has none
    static std::string GetTitle(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static std::string GetDescription(GameMenuContext& context, GoodsType goodsType, uint16_t id);
    static std::string GetBuyText(GameMenuContext& context, bool isMaxCapacityReached, const ProductConfig& product);
};

struct MenuGoodsCostHelper {
    static std::string CostToString(const GoodsItem& cost, GameMenuContext& context);
};

}
