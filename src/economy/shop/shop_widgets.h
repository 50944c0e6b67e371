// Widgets for the shop's tabs and its confirmation popup.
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
    static std::string GetPrice(GameMenuContext& context, const GoodsItem& cost); // red if the player can't afford it
};

// A section of a tab. Its height follows its content.
class WidgetShopSection : public OrvelWidget {
public:
    static WidgetShopSection& Create(const std::string& title); // if title is empty, the section has no header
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
    // Buys the product. `reward` is the copy of the product's picture that flies to the HUD.
    using BuyAction = std::function<void(WidgetReward& reward)>;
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
    TaskHandle _buying; // while it runs, further touches buy nothing
};

struct WidgetShopSectionKit { // a kit on offer, which can be bought only once
    static OrvelWidget& Create(GameMenuContext& context, Kit& kit, const ProductConfig& product,
                               std::function<void()> onBuyButtonClicked);
};

struct WidgetGetMoreGear { // the button for the free chest of gear
    static OrvelButton& Create(GameMenuContext& context, const ProductConfig& product,
                               std::function<void()> onBuyButtonClicked);
};

class WidgetShopConfirmation : public OrvelView {
public:
    static WidgetShopConfirmation& Create(GameMenuContext& context, const ProductConfig& product, int productIndex,
                                          std::function<void(WidgetShopConfirmation& view)> purchaseAction);
};

}
