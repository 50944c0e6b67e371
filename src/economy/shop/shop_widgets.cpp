#include "economy/shop/shop_widgets.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "engine/resources.h"
#include "fishing/gear/kit_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "rewards_inventory/goods/widget_goods.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"

namespace tidewake {

namespace {

constexpr float HeaderSize = 3, SubTitleSize = 2, PaddingY = 0.25f; // layout units

const StyleRef HeaderStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9BannerTitlePrefab"), .Padding = {Fixed(1), Fixed(0.3f)}});
// Paper that hangs from the header, so that a text on it can be read in front of the shop's wall
const StyleRef SubTitlePaperStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background),
                     .Padding = {Fixed(-0.6f), Fixed(0.3f), Fixed(0.3f), Fixed(0.3f)},
                     .BackgroundMargin = {Fixed(-0.6f), Fixed(0.3f), Fixed(0.3f), Fixed(0.3f)}});
const StyleRef SectionTitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel}),
               ItemTitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel,
                                                  .Margin = {Fixed(0.3f), Fixed(0), Fixed(0.3f), Fixed(0.3f)},
                                                  .LineSpacing = -20}),
               PriceStyle = MenuStyles::Text(
                   {.Font = OrvelSettings::FontMediumLabel, .Margin = {Fixed(0.3f), OrvelSize::Default()}}),
               ConfirmationStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Center),
               DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Left);
constexpr float KEEPER = 7; // width of the shopkeeper in the picture of the counter, in layout units
const StyleRef CounterStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9CounterPrefab")}),
               SpeechBubbleStyle =
                   MenuStyles::Box({.Background = Slice9("Slice9/slice9SpeechBubblePrefab"),
                                    .Padding = {Fixed(2.8f), Fixed(3.1f), Fixed(1.4f), Fixed(KEEPER + 0.5f)},
                                    .BackgroundMargin = {Fixed(2.6f), Fixed(2.8f), Fixed(0.7f), Fixed(KEEPER)}});
const StyleRef DotsStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontBigLabel, .Alignment = OrvelAlign::Bottom, .Offset = Vec3{0, 0, -0.2f}});

// A button that shows a name, a picture and a price
struct Tile {
    OrvelButton& Button = OrvelButton::Create(MenuStyles::ShopButton());
    OrvelWidget& Reward = OrvelSpacer::Create(10);
    OrvelLabel& Price = OrvelLabel::Create(PriceStyle, "");

    explicit Tile(std::string title) {
        auto& name = OrvelLabel::Create(ItemTitleStyle, std::move(title));
        name.SetWordWrapping(true).SetSize(Fluid(3));
        Reward.SetMargin(Fixed(0.2f));
        Price.SetSize(Fluid(3));
        Button.SetMargin(Fixed(0.4f));
        Button.Add(Column(name, Reward, Price));
    }
};

}

std::string WidgetShopProductHelper::GetPrice(GameMenuContext& context, const GoodsItem& cost) {
    std::string price = MenuGoodsCostHelper::CostToString(cost, context);
    bool isMissing = cost.GoodsType == GoodsType::Loot && !context.Game().Player().GoodsManager().CanExpense(cost);
    return isMissing ? "<color=#FFBBAE>" + price + "</color>" : price;
}

std::string WidgetShopProductHelper::GetTitle(GameMenuContext& context, const ProductConfig& product) {
    return context.Game().Localization().HasString(product.TitleID())
               ? product.TitleID()
               : WidgetGoodsHelper::GetTitle(context, product.Reward.GoodsType, product.Reward.ID);
}

WidgetReward& WidgetShopProductHelper::CreateReward(GameMenuContext& context, const ProductConfig& product,
                                                    int productIndex) {
    std::string picture = product.GetIconPrefabPath();
    if (!Resources::FindPicture(picture)) picture = product.GetGroupIconPrefabPath(productIndex);
    if (!Resources::FindPicture(picture)) {
        auto& reward = WidgetGoodsHelper::CreateReward(context, product.Reward);
        if (auto* bait = reward.Object().GetBelow<WidgetGoodsBait>()) bait->SetIconMargin(Fluid(0.1f));
        return reward;
    }
    auto& tile = OrvelSpacer::Create(GoodsBackgroundStyle());
    tile.SetConstraint(OrvelConstraint::Square);
    tile.Add(CreateGoodsLight(product.Rarity));
    tile.Add(OrvelIcon::Create(picture)).SetMargin({Fluid(0.1f), Fluid(0.2f), Fluid(0.15f), Fluid(0.15f)});
    auto& amount = tile.Add(OrvelLabel::Create(FormatText(
        "+{0}{1:N0}", {InlineSprites::FromGoods(product.Reward.GoodsType, product.Reward.ID), product.Reward.Amount})));
    amount.SetAlignment(OrvelAlign::Bottom).SetMargin(Fixed(0.25f), OrvelSize::Default());
    return WidgetReward::Create(context, tile, product.Reward);
}

WidgetShopSection& WidgetShopSection::Create(const std::string& title) {
    auto& section = OrvelUtil::Create<WidgetShopSection>(OrvelSettings::DefaultStyle());
    auto& layout = Column();
    layout._activeLayoutWarning = false;
    layout.SetPadding(Fixed(PaddingY));
    section.Add(layout);
    section._mainLayout = &layout;
    if (!title.empty()) {
        auto& header = section.Add(OrvelSpacer::Create(HeaderStyle, Fixed(HeaderSize)));
        header.Add(OrvelLabel::Create(SectionTitleStyle, title));
    }
    section._subTitleHolder = &section.Add(OrvelSpacer::Create(Fixed(1.25f)));
    return section;
}

void WidgetShopSection::AddSubTitle(OrvelWidget& widget) {
    _subTitleHolder->Add(widget);
    _subTitleHolder->SetStyle(SubTitlePaperStyle).SetSize(Fixed(SubTitleSize));
    UpdateSize();
}

void WidgetShopSection::AddChild(OrvelWidget& child) {
    if (!_mainLayout) return OrvelWidget::AddChild(child);
    _mainLayout->Add(child);
    UpdateSize();
}

void WidgetShopSection::UpdateSize() {
    float height = 2 * PaddingY;
    for (const OrvelWidget* child : _mainLayout->GetChilds()) height += child->Size()->Units();
    SetSize(Fixed(height));
}

WidgetShopSectionItem& WidgetShopSectionItem::Create(GameMenuContext& context, const ProductConfig& product,
                                                     int productIndex, BuyAction onBuyButtonClicked) {
    auto& item = OrvelUtil::Create<WidgetShopSectionItem>(OrvelSettings::DefaultStyle());
    item._context = &context;
    item._product = &product;
    item._productIndex = productIndex;
    item._onBuyButtonClicked = std::move(onBuyButtonClicked);
    Tile tile(WidgetShopProductHelper::GetTitle(context, product));
    item._rewardLayout = &tile.Reward;
    item.CreateReward();
    item.Add(tile.Button.AddCallback([&item] {
        if (!item._buying && item._context->Shop().AcceptsPurchases()) item.Start(item._buying, item.BuyCR());
    }));
    auto refresh = [&context, &product, &price = tile.Price] {
        price.SetText(WidgetShopProductHelper::GetPrice(context, product.Cost));
    };
    refresh();
    context.Game().Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(
        item, [refresh](const GoodsItem&, int) { refresh(); });
    return item;
}

WidgetReward& WidgetShopSectionItem::CreateReward() {
    return _rewardLayout->Add(WidgetShopProductHelper::CreateReward(*_context, *_product, _productIndex));
}

// The picture stays in the shop, and a copy of it flies to the HUD. The purchase waits two frames, until the copy has
// its place and size.
Task WidgetShopSectionItem::BuyCR() {
    if (!_animatedRewardWidget.Live() || _animatedRewardWidget->Parent() != _rewardLayout)
        _animatedRewardWidget = CreateReward();
    co_await NextFrame();
    co_await NextFrame();
    if (_animatedRewardWidget.Live()) _onBuyButtonClicked(*_animatedRewardWidget);
}

OrvelWidget& WidgetShopSectionKit::Create(GameMenuContext& context, Kit& kit, const ProductConfig& product,
                                          std::function<void()> onBuyButtonClicked) {
    const GearConfig& gear = kit.GearConfig();
    Tile tile(gear.TitleId());
    tile.Reward.Add(WidgetGoodsHelper::CreateReward(context, GoodsItem(gear.Type, gear.HashedId(), 1)));
    tile.Reward.Add(OrvelLabel::Create(DotsStyle, KitWidget::BuildDotsString(kit)));
    tile.Button.AddCallback([&context, buy = std::move(onBuyButtonClicked)] {
        if (context.Shop().AcceptsPurchases()) buy();
    });
    auto refresh = [&context, &kit, &product, &button = tile.Button, &price = tile.Price] {
        bool isMine = context.Game().KitManager().IsMine(kit);
        price.SetText(isMine ? "txt_shopPurchased" : WidgetShopProductHelper::GetPrice(context, product.Cost));
        button.SetInteractableRecursive(!isMine);
    };
    refresh();
    context.Game().Player().ShopManager().Events().GearOfferPurchasedEvent.Join(
        tile.Button, [refresh, &product](const std::string& id) {
            if (id == product.ID) refresh();
        });
    context.Game().Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(
        tile.Button, [&context, &product, &button = tile.Button, &price = tile.Price](const GoodsItem&, int) {
            if (button.IsInteractable()) price.SetText(WidgetShopProductHelper::GetPrice(context, product.Cost));
        });
    return tile.Button;
}

OrvelButton& WidgetGetMoreGear::Create(GameMenuContext& context, const ProductConfig& product,
                                       std::function<void()> onBuyButtonClicked) {
    auto& button = OrvelButton::Create("").AddCallback(std::move(onBuyButtonClicked));
    button.SetMargin(Fixed(0.25f));
    button.Label()->SetMargin(Fixed(0.5f));
    MenuStyles::AddIconAtLeft(button, "Icons/iconChestEpicPrefab");
    auto refresh = [&context, &product, &button] {
        button.SetText(WidgetGoodsHelper::GetBuyText(context, false, product));
    };
    refresh();
    context.Game().Player().GoodsManager().Events().GoodsInventoryChangedEvent.Join(
        button, [refresh](const GoodsItem&, int) { refresh(); });
    return button;
}

WidgetShopConfirmation&
WidgetShopConfirmation::Create(GameMenuContext& context, const ProductConfig& product, int productIndex,
                               std::function<void(WidgetShopConfirmation& view)> purchaseAction) {
    auto& view = OrvelView::Create<WidgetShopConfirmation>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, WidgetShopProductHelper::GetTitle(context, product),
                                              WidgetPopup::POPUP_SIZE_SMALL);
    auto& picture = OrvelSpacer::Create(Fixed(7));
    picture.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.2f));
    picture.Add(WidgetShopProductHelper::CreateReward(context, product, productIndex));
    auto& description = OrvelLabel::Create(
        DescriptionStyle, WidgetGoodsHelper::GetDescription(context, product.Reward.GoodsType, product.Reward.ID));
    auto& bubble = OrvelLayout::Create(SpeechBubbleStyle, OrvelDirection::Vertical);
    bubble.SetMargin(Fixed(0.25f), OrvelSize::Default()).SetSize(Fluid(7));
    bubble.Add(description);
    auto& counter = OrvelSpacer::Create(CounterStyle, Fluid(4));
    counter.Add(Row(picture, bubble)).SetMargin({Fixed(0), Fixed(0), Fixed(0.36f), Fixed(0)});
    popup.Add(Column(OrvelLabel::Create(ConfirmationStyle, "txt_shopPurchaseConfirmation"), counter));
    popup.AddButton("", [&view, purchaseAction] { purchaseAction(view); })
        .SetText("txt_shopConfirmationButton", {WidgetShopProductHelper::GetPrice(context, product.Cost)});
    return view;
}

}
