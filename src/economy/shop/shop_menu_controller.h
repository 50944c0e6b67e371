// The shop: its screen, all purchases, and offers for players who can't afford a price. The client applies a purchase
// at once, before the server accepts or refuses it.
#pragma once

#include "economy/shop/shop_menu_view.h"
#include "model/goods_inventory.h"

namespace tidewake {

class ShopMenuController : public Component {
public:
    ShopMenuController& Setup(GameMenuContext& context);

    void Show(ShopTab shopTab = ShopTab::Gear);
    void Show(LootID lootID);
    // Without a rewardWidget, no icon flies to the HUD. Both callbacks may be empty.
    void BuyProduct(const ProductConfig& product, WidgetReward* rewardWidget = nullptr,
                    const std::function<void()>& onPurchaseSuccess = {},
                    const std::function<void()>& onPurchaseFailed = {});
    // Asks whether to buy the product, and then buys it. onBought may be empty.
    void AskToBuy(const ProductConfig& product, WidgetReward* rewardWidget, int productIndex,
                  const std::function<void()>& onBought = {});
    void OnMissingGoods(const GoodsInventory& costs);
    // False if a touch should buy nothing. Right after a purchase, the player may still be tapping where the purchase
    // button was; and while the tutorial points at something, a purchase would get in its way.
    bool AcceptsPurchases();

private:
    void OnBuyButtonClicked(const ProductConfig& product, WidgetReward* rewardWidget, int productIndex);
    void OnBuyKitButtonClicked(Kit& kit, const ProductConfig& product);
    // Opens a confirmation. It ignores touches at first, so that a double tap on the goods doesn't buy them.
    void Ask(OrvelView& question);

    GameMenuContext* _context = nullptr;
    Weak<ShopMenuView> _menuView; // null if the shop is closed
    double _sellsAgainAt = 0;     // touches buy nothing until FrameTime::Seen reaches this
};

}
