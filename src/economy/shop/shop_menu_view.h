// The shop's screen, with a tab for each kind of goods. ShopMenuController makes the purchases.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_tabber.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class Kit;
class WidgetReward;

enum class ShopTab : uint8_t { Gear, Bait, PowerUp, Coin };

class ShopMenuView : public OrvelView {
public:
    static ShopMenuView& Create(GameMenuContext& context);

    Event<ShopTab> TabClickedEvent;
    // Passes the product, its picture (null for the free chest), and its index in the section.
    Event<const ProductConfig&, WidgetReward*, int> BuyProductButtonClickedEvent;
    Event<Kit&, const ProductConfig&> BuyKitButtonClickedEvent;

    bool HasTab(ShopTab shopTab) const;
    void SelectTab(ShopTab shopTab);

private:
    using Products = ProductDatabase::Products;
    OrvelScroller& AddTab(ShopTab tab);
    void FillGearTab();
    void FillBaitTab(OrvelScroller& content);
    void FillPowerUpTab(OrvelScroller& content);
    class WidgetShopSection& AddProductSection(OrvelScroller& content, const Products& products,
                                               const std::string& sectionLabel);

    GameMenuContext* _context = nullptr;
    OrvelTabber* _tabber = nullptr;
    OrvelScroller* _gearContent = nullptr;
};

}
