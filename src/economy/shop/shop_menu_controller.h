// The shop of a game: its screen, every purchase, and what to do about a price that the player cannot pay. The server
// decides; the client books at once what it may expect.
#pragma once

#include "economy/shop/shop_menu_view.h"
#include "model/goods_inventory.h"

namespace tidewake {

class ShopMenuController : public Component {
public:
    ShopMenuController& Setup(GameMenuContext& context);

    void Show(ShopTab shopTab = ShopTab::Gear);
    void Show(LootID lootID);
    // Without a picture nothing flies; either callback may be none.
    void BuyProduct(const ProductConfig& product, WidgetReward* rewardWidget = nullptr,
                    const std::function<void()>& onPurchaseSuccess = {},
                    const std::function<void()>& onPurchaseFailed = {});
    void OnMissingGoods(const GoodsInventory& costs);
    // Whoever taps on after a purchase means the button that was there, not the goods below it; and while a lesson
    // points elsewhere, a price is only in its way.
    bool IsTouchMeant();

private:
    void OnBuyButtonClicked(const ProductConfig& product, WidgetReward* rewardWidget, int productIndex);
    void OnBuyKitButtonClicked(Kit& kit, const ProductConfig& product);
    void Ask(OrvelView& question); // a double tap on the goods does not answer it

    GameMenuContext* _context = nullptr;
    Weak<ShopMenuView> _menuView; // while it is open
    double _sellsAgainAt = 0;     // seconds that were seen
};

}
