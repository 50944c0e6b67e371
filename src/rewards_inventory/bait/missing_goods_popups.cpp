#include "rewards_inventory/bait/missing_goods_popups.h"

#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "common/localization.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_widgets.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

namespace {

constexpr float ITEM_WIDTH = 10, FISHER_HEIGHT = 10, MESSAGE_HEIGHT = 9; // layout units

const StyleRef OutOfBaitStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph, OrvelAlign::Left),
               CentredStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph);

using BuyOffer = std::function<void(const ProductConfig& product, WidgetReward& reward, int index)>;
OrvelWidget& CreateOffers(GameMenuContext& context, const ProductDatabase::Products& products, const BuyOffer& buy) {
    auto& row = Row();
    bool hasSpace = products.size() < 3; // three or more offers share the whole width
    if (hasSpace) row.Add(OrvelSpacer::Create());
    for (int i = 0; i < int(products.size()); ++i) {
        const ProductConfig& product = *products[size_t(i)];
        row.Add(WidgetShopSectionItem::Create(context, product, i,
                                              [buy, &product, i](WidgetReward& reward) { buy(product, reward, i); }))
            .SetSize(hasSpace ? Fixed(ITEM_WIDTH) : Fluid(1));
    }
    if (hasSpace) row.Add(OrvelSpacer::Create());
    return row;
}

// Creates a button that closes the popup and opens the shop.
OrvelButton& CreateMoreButton(OrvelView& view, const char* label, OrvelWidget& icon, std::function<void()> showShop) {
    auto& button = OrvelButton::Create(MenuStyles::QuietButton(), label); // less prominent than the offers
    button.AddCallback([&view, showShop = std::move(showShop)] {
        view.Canvas()->Close(view);
        showShop();
    });
    button.Label()->SetMargin(Fixed(3), OrvelSize::Default());
    button.Add(icon).SetAlignment(OrvelAlign::Left).SetMargin({Fixed(1.25f), Fixed(1.25f), Fixed(1), Fixed(2)});
    button.SetMargin(Fixed(4), Fixed(0.25f)).SetSize(Fixed(MenuConstants::BigButtonHeight));
    return button;
}
OrvelButton& CreateMoreBaitButton(GameMenuContext& context, OrvelView& view) {
    return CreateMoreButton(view, "txt_outOfBaitPopupShop", OrvelIcon::Create("Icons/iconBaitPrefab"),
                            [&context] { context.Shop().Show(ShopTab::Bait); });
}

// Fills a popup with a message, the offers below it and, unless more is null, a button that leads to the shop.
void Fill(WidgetPopup& popup, OrvelLabel& message, OrvelWidget& offers, OrvelButton* more) {
    message.SetSize(Fluid(3));
    offers.SetMargin(Fixed(1), OrvelSize::Default()).SetSize(Fluid(6));
    auto& column = popup.Add(Column(message, offers, OrvelSpacer::Create()));
    if (more) column.Add(*more);
    column.SetMargin(Fixed(0.25f), OrvelSize::Default());
}

}

void OutOfBaitPopup::Show(GameMenuContext& context, const ProductDatabase::Products& baitProducts,
                          const std::function<void()>& onDismiss) {
    auto& view = OrvelView::Create<OutOfBaitPopup>(context.Canvas());
    auto& popup =
        view.Add(WidgetPopup::Create(context.Canvas(), "txt_outOfBaitPopupTitle", WidgetPopup::POPUP_SIZE_MEDIUMSMALL));
    auto dismiss = [&view, onDismiss] {
        view.Canvas()->Close(view);
        onDismiss();
    };
    popup.AddCloseButton(dismiss);
    popup.AddOutsideAction(dismiss);

    const KitLoadout* loadout = context.Game().KitManager().GetMyLoadout();
    LoadoutConfigs gear = loadout ? loadout->Configs() : LoadoutConfigs();
    for (GoodsType slot : GEAR_SLOTS)
        if (!gear[slot]) gear[slot] = context.Game().Databases().GearDB().GetDefaultConfig(slot);
    SceneObject& holder = Scene::Current().Root().NewChild("SadFisher");
    FisherController& fisher = FisherController::Create(nullptr, holder, gear);
    fisher.SetAnimationState(FisherAnimationState::noRodSad);
    fisher.Object().SetPosition(-BoundsWithin(holder).Center());
    auto& figure = OrvelPrefab::Create(holder);
    figure.SetSize(Fixed(FISHER_HEIGHT)); // so that the fisher stands on the offers
    popup.Add(Row(Column(figure, OrvelSpacer::Create()), OrvelSpacer::Create(2)));

    auto& message = OrvelLabel::Create(OutOfBaitStyle, "txt_outOfBaitPopupMessage");
    message.SetSize(Fluid(2));
    auto& words = Row(OrvelSpacer::Create(), message);
    words.SetSize(Fixed(MESSAGE_HEIGHT));
    auto& offers = CreateOffers(context, baitProducts, [&context](const auto& product, WidgetReward& reward, int) {
        context.Shop().BuyProduct(product, &reward);
    });
    auto& column = Column(words, offers, CreateMoreBaitButton(context, view));
    column.SetMargin(Fixed(0.5f), OrvelSize::Default());
    popup.Add(column).SetZOffset(-2);
    context.Game().Player().BaitManager().Events().BaitInventoryChangedEvent.Join(
        fisher, [&fisher, &message, missing = baitProducts.front()->Reward.ID](const BaitItem& bait, int delta) {
            if (delta <= 0) return;
            fisher.SetAnimationState(FisherAnimationState::noRodHappy);
            if (bait.HashedId == missing) message.SetText("txt_outOfBaitPopupBought", {bait.Amount});
        });
    context.Canvas().Push(view);
    // The player may still be tapping to fish. Such a tap would buy an offer, or close the popup unread.
    context.Canvas().Input()->IgnoreTouches(1);
}

void LootMissingPopup::Show(GameMenuContext& context, const ProductDatabase::Products& products, LootID lootId,
                            int missingAmount) {
    auto& view = OrvelView::Create<LootMissingPopup>(context.Canvas());
    const LocalizationManager& texts = context.Game().Localization();
    const LootConfig* loot = context.Game().Databases().LootDB().GetConfig(lootId);
    auto& popup = WidgetPopup::CreateClosable(
        view, texts.GetString("txt_missingLootTitle", {loot ? texts.GetString(loot->TitleId()) : ""}),
        WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    auto& message = OrvelLabel::Create(CentredStyle, "txt_missingLootMsg",
                                       {MenuGoodsCostHelper::CostToString(LootItem{lootId, missingAmount}, context)});
    OrvelButton* more = nullptr;
    if (lootId == LootID::Coin)
        more = &CreateMoreButton(view, "txt_missingLootMoreOffer",
                                 WidgetGoodsHelper::CreateIcon(context, GoodsType::Loot, uint16_t(lootId)),
                                 [&context, lootId] { context.Shop().Show(lootId); });
    auto buy = [&context, &view](const ProductConfig& product, WidgetReward& reward, int) {
        context.Shop().BuyProduct(product, &reward, [&view] { view.Canvas()->Close(view); });
    };
    Fill(popup, message, CreateOffers(context, products, buy), more);
    context.Canvas().Push(view);
}

void BaitOfferPopup::Show(GameMenuContext& context, const ProductDatabase::Products& products,
                          std::function<void()> onDismiss) {
    auto& view = OrvelView::Create<BaitOfferPopup>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_baitOfferTitle", WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    view._onDismiss = std::move(onDismiss);
    // The popup opens by itself, so a single touch must not spend anything.
    auto buy = [&context, &view](const ProductConfig& product, WidgetReward& reward, int index) {
        context.Shop().AskToBuy(product, &reward, index, [&view] { view.Canvas()->Close(view); });
    };
    Fill(popup, OrvelLabel::Create(CentredStyle, "txt_baitOfferMessage"), CreateOffers(context, products, buy),
         &CreateMoreBaitButton(context, view));
    context.Canvas().Push(view);
}

}
