// What the shelves of the shop are made of.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class Kit;
class WidgetReward;

struct WidgetShopProductHelper {
    static std::string GetTitle(GameMenuContext& context, const ProductConfig& product);
    static WidgetReward& CreateReward(GameMenuContext& context, const ProductConfig& product, int productIndex);
};

// A titled part of a tab, as high as what lies in it
class WidgetShopSection : public OrvelWidget {
public:
    static WidgetShopSection& Create(const std::string& title); // without a title it has no header
    void AddSubTitle(OrvelWidget& widget);

protected:
    void AddChild(OrvelWidget& child) override;

private:
    void UpdateSize();

    OrvelLayout* _mainLayout = nullptr;
    OrvelWidget* _subTitleHolder = nullptr;
};

class WidgetShopSectionItem : public OrvelWidget {
public:
    using BuyAction = std::function<void(WidgetReward& reward)>; // gets the picture that may fly to the HUD
    static WidgetShopSectionItem& Create(GameMenuContext& context, const ProductConfig& product, int productIndex,
                                         BuyAction onBuyButtonClicked);

private:
    WidgetReward& CreateReward();
    Task BuyCR();

    GameMenuContext* _context = nullptr;
    const ProductConfig* _product = nullptr;
    int _productIndex = 0;
    BuyAction _onBuyButtonClicked;
    OrvelWidget* _rewardLayout = nullptr;
    Weak<WidgetReward> _animatedRewardWidget;
    TaskHandle _buying; // a second touch meanwhile buys nothing
};

struct WidgetShopSectionKit { // gear of which there is only one
    static OrvelWidget& Create(GameMenuContext& context, Kit& kit, const ProductConfig& product,
                               std::function<void()> onBuyButtonClicked);
};

struct WidgetGetMoreGear { // the free chest
    static OrvelButton& Create(GameMenuContext& context, const ProductConfig& product,
                               std::function<void()> onBuyButtonClicked);
};

class WidgetShopConfirmation : public OrvelView {
public:
    static WidgetShopConfirmation& Create(GameMenuContext& context, const ProductConfig& product, int productIndex,
                                          std::function<void(WidgetShopConfirmation& view)> purchaseAction);
};

}
