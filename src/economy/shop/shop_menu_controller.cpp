#include "economy/shop/shop_menu_controller.h"

#include "accounts_services/ads/game_ads_controller.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_widgets.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/game_menu_special_fx_manager.h"
#include "hud/widgets/popups.h"
#include "rewards_inventory/bait/missing_goods_popups.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "rewards_inventory/goods/widget_goods.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "tutorial/tutorial_menu_context.h"

namespace tidewake {

// For this many seconds after a purchase, touches buy nothing. Each ignored touch restarts the pause.
static constexpr double PAUSE = 0.7;

ShopMenuController& ShopMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    context.Ads().Events().UserEarnedRewardEvent.Join(*this, [this](const std::string& adPlacementID) {
        if (adPlacementID == AdPlacementDatabase::AdPlacementGearChest)
            _context->Game().Player().ShopManager().OnFreeChestAdWatched();
    });
    return *this;
}

void ShopMenuController::Show(ShopTab shopTab) {
    if (!_menuView.Live()) {
        auto& view = ShopMenuView::Create(*_context);
        _menuView = view;
        view.TabClickedEvent.Join(*this, [this](ShopTab tab) {
            if (tab == ShopTab::Gear) _context->Game().Player().ShopManager().SetOfferAsSeen();
        });
        view.BuyProductButtonClickedEvent.Join(*this, &ShopMenuController::OnBuyButtonClicked);
        view.BuyKitButtonClickedEvent.Join(*this, &ShopMenuController::OnBuyKitButtonClicked);
        _context->Canvas().Push(view);
    }
    _menuView->SelectTab(_menuView->HasTab(shopTab) ? shopTab : ShopTab::Gear);
}

void ShopMenuController::Show(LootID lootID) {
    if (lootID != LootID::Coin)
        LogWarning("Can't find a proper shop tab for loot " + std::string(EnumUtil::Name(lootID)));
    Show(ShopTab::Coin);
}

void ShopMenuController::OnBuyButtonClicked(const ProductConfig& product, WidgetReward* rewardWidget,
                                            int productIndex) {
    product.IsCostAnAdPlacement() ? BuyProduct(product) : AskToBuy(product, rewardWidget, productIndex);
}

void ShopMenuController::AskToBuy(const ProductConfig& product, WidgetReward* rewardWidget, int productIndex,
                                  const std::function<void()>& onBought) {
    Ask(WidgetShopConfirmation::Create(
        *_context, product, productIndex,
        [this, &product, reward = Weak<WidgetReward>(rewardWidget), onBought](WidgetShopConfirmation& view) {
            auto close = [this, &view] { _context->Canvas().Close(view); };
            auto finish = [close, onBought] {
                close();
                if (onBought) onBought();
            };
            BuyProduct(product, reward.Live(), finish, close);
        }));
}

void ShopMenuController::Ask(OrvelView& question) {
    _context->Canvas().Push(question);
    _context->Canvas().Input()->IgnoreTouches();
}

void ShopMenuController::BuyProduct(const ProductConfig& product, WidgetReward* rewardWidget,
                                    const std::function<void()>& onPurchaseSuccess,
                                    const std::function<void()>& onPurchaseFailed) {
    GameContext& game = _context->Game();
    if (product.IsCostAnAdPlacement()) {
        if (onPurchaseSuccess) onPurchaseSuccess();
        const AdPlacementConfig* placement = game.Databases().AdPlacementDB().GetConfigByHashedID(product.Cost.ID);
        return placement ? _context->Ads().ShowPlacement(placement->Id, product.HashedID())
                         : LogWarning("No ad placement pays for " + product.ID);
    }
    game.ClientContext().SendProductBuyRequest(product.HashedID());
    GoodsInventory cost(product.Cost);
    if (!game.Player().GoodsManager().DoTransaction(cost, product.Reward)) {
        if (onPurchaseFailed) onPurchaseFailed();
        return OnMissingGoods(cost);
    }
    _sellsAgainAt = Scene().Time().Seen + PAUSE;
    if (rewardWidget && !product.IsGearProduct()) {
        GameMenuSpecialFXManager& effects = _context->FXManager();
        effects.PlayParticleFX(effects.Bank().FireworkFX, rewardWidget->Object().WorldPosition() - Vec3{0, 0, 1});
        // The tile stays where it is, and only the icon of the goods flies to the HUD.
        if (auto* goods = rewardWidget->Object().GetBelow<WidgetGoods>()) goods->RemoveAllButIcon();
        rewardWidget->AnimateReward([] {});
    }
    if (onPurchaseSuccess) onPurchaseSuccess();
    _context->Events.ProductPurchasedEvent.Raise(product);
}

bool ShopMenuController::AcceptsPurchases() {
    if (_context->Tutorial().Canvas().Peek()) return false;
    double now = Scene().Time().Seen;
    if (now >= _sellsAgainAt) return true;
    _sellsAgainAt = now + PAUSE;
    return false;
}

void ShopMenuController::OnMissingGoods(const GoodsInventory& costs) {
    GameContext& game = _context->Game();
    for (const GoodsItem& cost : costs) {
        if (cost.GoodsType != GoodsType::Loot) continue;
        int missing = cost.Amount - game.Player().GoodsManager().Get(cost.GoodsType, cost.ID).Amount;
        LootID loot = LootID(cost.ID);
        auto products = game.Databases().ProductDB().GetBestMissingLootProduct(loot, missing);
        if (!products.empty()) return LootMissingPopup::Show(*_context, products, loot, missing);
    }
    AlertPopup::Show(_context->Canvas(), "txt_cannotExpenseTitle", "txt_cannotExpenseMessage",
                     "txt_cannotExpenseButton");
}

void ShopMenuController::OnBuyKitButtonClicked(Kit& kit, const ProductConfig& product) {
    GameContext& game = _context->Game();
    std::string price = game.Localization().GetString("txt_shopConfirmationButton",
                                                      {WidgetShopProductHelper::GetPrice(*_context, product.Cost)});
    auto buy = [this, &game, &kit, &product](KitDetailsPopup& popup, Vec3) {
        auto close = [this, &popup] { _context->Canvas().Close(popup); };
        auto own = [&game, &kit, &product, close] {
            close();
            game.KitManager().AddToInventory(kit);
            game.Player().ShopManager().Events().GearOfferPurchasedEvent.Raise(product.ID);
        };
        BuyProduct(product, nullptr, own, close);
    };
    auto& question = KitDetailsPopup::Create(*_context, kit.GearConfig().TitleId(), "txt_shopConfirmationKitPurchase",
                                             price, kit, buy);
    // Close the popup when the offer changes, because the kit may no longer be available.
    game.Player().ShopManager().Events().GearOfferUpdatedEvent.Join(
        question, [this, &question] { _context->Canvas().Close(question); });
    Ask(question);
}

}
