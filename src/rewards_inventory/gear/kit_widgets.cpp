#include "rewards_inventory/gear/kit_widgets.h"

#include "app/session/game_context.h"
#include "common/enum_util.h"
#include "common/mathfx.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

namespace {

constexpr const char* PALE = "<alpha=#88>";

const char* CardOf(Rarity rarity) {
    switch (rarity) {
    case Rarity::Common: return "Slice9/Slice9CardRarity1Prefab";
    case Rarity::Uncommon: return "Slice9/Slice9CardRarity2Prefab";
    case Rarity::Rare: return "Slice9/Slice9CardRarity3Prefab";
    case Rarity::Epic: return "Slice9/Slice9CardRarity4Prefab";
    case Rarity::Legendary: return "Slice9/Slice9CardRarity5Prefab";
    case Rarity::None: break;
    }
    return "Slice9/Slice9ItemDetailsPrefab";
}
StyleRef CardStyle(Rarity rarity) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [rarity](OrvelStyleData& data, const OrvelWidgetState& state) {
        data.Color = state.IsInteractable() ? WHITE : OrvelSettings::ColorDisabled;
        data.BackgroundRendererDescriptor = Slice9(CardOf(rarity), *data.Color);
    });
}
const StyleRef DotsStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontBigLabel, .Alignment = OrvelAlign::Bottom, .Offset = Vec3{0, -0.7f, -0.2f}});
const StyleRef AttributeLayoutStyle = MenuStyles::Box(
    {.Background = Slice9("Slice9/Slice9DarkPrefab"), .Margin = {Fluid(0), Fixed(0.15f), Fixed(0.15f), Fixed(0.15f)}});
const StyleRef AttributeStyle = MenuStyles::Text({.Font = OrvelSettings::FontBigLabel, .Offset = Vec3{0, 0, -0.2f}});
const StyleRef LevelStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontVerySmallLabel, .Alignment = OrvelAlign::Top, .Offset = Vec3{0, 0, -0.2f}});
const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumCleanLabel, OrvelAlign::TopLeft);
const StyleRef PersonStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Left);
const StyleRef InventoryCountStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Panel)});
const StyleRef InventoryCountLabelStyle = MenuStyles::Text(
    {.Font = OrvelSettings::FontMediumParagraph, .Color = BLACK, .Margin = {OrvelSize::Default(), Fixed(0.5f)}});

bool IsWorn(const GameMenuContext& context, const Kit& kit) {
    const KitLoadout* loadout = context.Game().KitManager().GetMyLoadout();
    return loadout && loadout->HasKit(kit);
}

}

std::string FormatEffects(const Kit& kit, const LocalizationManager& texts) {
    std::string lines;
    for (const Effect& effect : kit.Effects()) {
        std::string text = effect.ToStringNoValue(texts) + " " + effect.ToStringValue(texts);
        lines += (lines.empty() ? "" : "\n") + (effect.Level ? text : PALE + text + "</color>");
    }
    return lines;
}

KitWidget& KitWidget::Create(GameMenuContext& context, const Kit& kit) {
    const GearConfig& gear = kit.GearConfig();
    auto& card = OrvelUtil::Create<KitWidget>(CardStyle(gear.Rarity));
    card._context = &context;
    card._kit = &kit;

    if (!gear.IsCharacter()) {
        auto& light = CreateRarityLight(gear.Rarity);
        light.SetSize(Fluid(2));
        card.Add(Column(light, OrvelSpacer::Create())).SetZOffset(0); // as far behind the icon as on other tiles
    }
    auto& icon = OrvelIcon::Create(gear.GetMenuPrefabPath());
    icon.SetMargin({Fixed(gear.IsCharacter() ? 0.5f : 2), Fixed(1), Fixed(1), Fixed(1)}).SetSize(Fluid(2));
    card._dotsLabel = &icon.Add(OrvelLabel::Create(DotsStyle, ""));
    card._attributesLabel = &OrvelLabel::Create(AttributeStyle, "");
    card._attributesLabel->SetSize(Fluid(2));
    auto& attributes = OrvelLayout::Create(AttributeLayoutStyle, OrvelDirection::Vertical);
    attributes.SetPadding(Fixed(0.1f)).SetVisible(!kit.GetAttributesEffects().empty());
    attributes.Add(*card._attributesLabel);
    if (!gear.IsCharacter()) {
        card._levelLabel = &attributes.Add(OrvelLabel::Create(LevelStyle, ""));
        card._levelLabel->SetFontColor(ColorUtil::Parse(MenuConstants::ColorFromRarity(gear.Rarity)));
    }
    card.Add(Column(icon, attributes));
    std::string rarity = gear.IsCharacter() ? "" : "txt_rarity" + std::string(EnumUtil::Name(gear.Rarity));
    card._rarityLabel = &card.Add(OrvelLabel::Create(GoodsRarityTitleStyle(gear.Rarity), rarity));
    card.RefreshTexts();
    KitEvents& events = context.Game().KitManager().Events();
    events.KitUpdatedEvent.Join(card, [&card](Kit& updated) {
        if (&updated == card._kit) card.RefreshTexts();
    });
    events.KitLoadoutUpdatedEvent.Join(card, [&card](const KitLoadout&) { card.RefreshEquipBanner(); });
    return card;
}

std::string KitWidget::BuildDotsString(const Kit& kit) {
    std::string dots;
    for (const Effect* effect : kit.GetAttributesEffects())
        dots += FormatText(" <color={0}>.</color> ", {MenuConstants::ColorFromRarity(effect->Config->Rarity)});
    return dots;
}

void KitWidget::RefreshTexts() {
    int level = _kit->GetLevel(), most = _kit->GetMaxLevel();
    std::string progress = FormatText("{0} <size=-2><alpha=#aa>/ {1}</color></size>",
                                      {level == most ? "MAX" : std::to_string(level), most});
    if (_levelLabel) level > 0 ? _levelLabel->SetText("txt_kitLevel", {progress}) : _levelLabel->SetText("");
    _dotsLabel->SetText(BuildDotsString(*_kit));
    _attributesLabel->SetText(_kit->GetPrimaryAttributeCompactDescription(_context->Game().Localization()));
}

void KitWidget::UseEquipBanner(bool use) {
    _useEquipBanner = use;
    RefreshEquipBanner();
}

void KitWidget::RefreshEquipBanner() {
    bool shows = _useEquipBanner && IsWorn(*_context, *_kit);
    if (shows == bool(_bannerWidget)) return;
    // Leave space for the banner. Long rarity names shrink to fit.
    _rarityLabel->SetMargin(shows ? OrvelSpacingInfo(Fixed(0.3f), Fixed(0.3f), Fixed(0.5f), Fluid(0.42f))
                                  : OrvelSpacingInfo());
    if (!shows) return std::exchange(_bannerWidget, nullptr)->Destroy();
    auto& banner = OrvelIcon::Create("Icons/bannerInUsePrefab");
    banner.Pivot().SetScale({-1, 1, 1}); // mirrored, because the picture is made for the top left corner
    banner.SetAlignment(OrvelAlign::TopRight).SetMargin(Fixed(0.1f));
    auto& turned = OrvelPivot::Create({0, 0, -0.2f});
    turned.SetRotation(-45.6f);
    turned.Add(OrvelLabel::Create(LevelStyle, "txt_kitInUse")).SetAlignment(OrvelAlign::Center);
    // The banner's corner takes 1 / (1 + REST) of the card's width and height.
    constexpr float REST = 1.8f;
    auto& corner = OrvelSpacer::Create();
    corner.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::TopRight);
    corner.Add(banner);
    corner.Add(turned).SetMargin({Fluid(0), Fluid(0.25f), Fluid(0.25f), Fluid(0)});
    auto& pivot = OrvelPivot::Create({0, 0, -2});
    pivot.Add(Column(Row(OrvelSpacer::Create(REST), corner), OrvelSpacer::Create(REST)));
    _bannerWidget = &Add(pivot);
}

KitInventoryButton& KitInventoryButton::Create(GameMenuContext& context, tidewake::Kit& kit) {
    auto& button = OrvelUtil::Create<KitInventoryButton>(OrvelSettings::TransparentStyle());
    button._context = &context;
    button.ChangeKit(kit);
    button.SetMargin(Fixed(0.25f)).SetPadding(Fixed(0.2f), OrvelSize::Default());
    return button;
}

void KitInventoryButton::ChangeKit(tidewake::Kit& kit) {
    if (&kit == std::exchange(Kit, &kit)) return;
    if (_kitWidget) _kitWidget->Destroy();
    _kitWidget = &Insert(0, KitWidget::Create(*_context, kit));
}

KitInventoryDetailsBoxWidget& KitInventoryDetailsBoxWidget::Create(GameMenuContext& context, const Kit& kit) {
    auto& widget = OrvelUtil::Create<KitInventoryDetailsBoxWidget>(OrvelSettings::DefaultStyle());
    widget._context = &context;
    widget._selectedBox = &widget.Add(WidgetTitledBox::Create());
    widget.FavoriteButton = &OrvelButton::Create(OrvelSettings::TransparentStyle());
    widget.FavoriteButton->SetClickSFX("GearFavoriteSFX").SetAlignment(OrvelAlign::Right);
    widget.FavoriteButton->SetConstraint(OrvelConstraint::Square);
    widget._selectedBox->TitleLayout->Add(*widget.FavoriteButton);

    auto button = [](const char* label) {
        auto& made = OrvelButton::Create(label);
        made.SetMargin(Fixed(0.2f)).SetSize(Fluid(2));
        made.Label()->SetMargin(Fixed(0.2f));
        return &made;
    };
    widget.SellButton = button("");
    widget.UpgradeButton = button("");
    widget.EquipButton = button("txt_kitInventoryEquip");
    widget._selectedKitParent = &OrvelSpacer::Create();
    widget._selectedKitParent->SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.2f)).SetSize(Fixed(8));
    widget._descriptionLabel = &OrvelLabel::Create(DescriptionStyle, "");
    auto& trade = OrvelSpacer::Create(Fluid(4));
    trade.Add(Row(*widget.SellButton, *widget.UpgradeButton));
    widget._personLabel = &trade.Add(OrvelLabel::Create(PersonStyle, "txt_kitInventoryPerson"));
    widget._personLabel->SetMargin({Fixed(0), Fixed(0), Fixed(0), Fixed(0.4f)});
    auto& buttons = Row(trade, *widget.EquipButton);
    buttons.SetSize(Fixed(4));
    auto& texts = Column(*widget._descriptionLabel, buttons);
    texts.SetMargin(Fixed(0.25f), OrvelSize::Default());
    widget._selectedBox->Add(*widget._selectedKitParent);
    widget._selectedBox->Add(texts);
    widget.ChangeKit(kit);

    KitEvents& events = context.Game().KitManager().Events();
    events.KitUpdatedEvent.Join(widget, [&widget](Kit& updated) {
        if (&updated == widget._kit) widget.RefreshContent();
    });
    events.KitLoadoutUpdatedEvent.Join(widget, [&widget](const KitLoadout&) { widget.RefreshContent(); });
    return widget;
}

void KitInventoryDetailsBoxWidget::ChangeKit(const Kit& kit) {
    _kit = &kit;
    _selectedKitParent->Clear();
    _selectedKitParent->Add(KitWidget::Create(*_context, kit));
    RefreshContent();
}

void KitInventoryDetailsBoxWidget::RefreshContent() {
    bool isFavorite = _kit->HasAttribute(KitAttributeFlag::Favorite), isCharacter = _kit->GearConfig().IsCharacter();
    _selectedBox->TitleLabel->SetText(_kit->GearConfig().TitleId());
    _descriptionLabel->SetText(FormatEffects(*_kit, _context->Game().Localization()));
    SellButton->SetText("txt_kitInventorySell",
                        {"+" + MenuGoodsCostHelper::CostToString(_kit->GetSellReward(), *_context)});
    SellButton->SetVisible(!isCharacter);
    SellButton->SetInteractable(!isFavorite && !IsWorn(*_context, *_kit));
    if (!_kit->IsMaxed())
        UpgradeButton->SetText("txt_kitInventoryUpgrade",
                               {MenuGoodsCostHelper::CostToString(_kit->GetUpgradeCost(), *_context)});
    UpgradeButton->SetVisible(!isCharacter && !_kit->IsMaxed());
    FavoriteButton->SetVisible(!isCharacter); // it protects gear from being sold, and characters can't be sold
    _personLabel->SetVisible(isCharacter);
    FavoriteButton->Clear();
    FavoriteButton->Add(OrvelIcon::Create(isFavorite ? "Icons/iconGearLockPrefab" : "Icons/iconGearUnlockPrefab"))
        .SetMargin(Fixed(0.2f));
}

WidgetBadgeNews& KitInventoryBadgeWidget::Create(KitManager& kitManager, GoodsType gearTypeFilter) {
    return WidgetBadgeNews::Create([&kitManager, gearTypeFilter] {
               int count = kitManager.GetNewKitCount(gearTypeFilter);
               return count ? std::to_string(count) : "";
           })
        .Watch(kitManager.Events().KitInventoryReceivedEvent)
        .Watch(kitManager.Events().KitDeletedEvent) // a kit may be sold while it is still new
        .Watch(kitManager.Events().KitUpdatedEvent);
}

OrvelWidget& KitInventoryCounter::Create(GameMenuContext& context) {
    auto& counter = OrvelPivot::Create({0, 0, -3});
    counter.Add(OrvelSpacer::Create(InventoryCountStyle));
    auto& label = counter.Add(OrvelLabel::Create(InventoryCountLabelStyle, ""));
    KitManager& kits = context.Game().KitManager();
    int limit = context.Game().Databases().KeyValueDB().Get(KeyValue::KitInventoryLimit, 50);
    auto refresh = [&label, &kits, limit] {
        std::string owned = std::to_string(kits.OwnedCount());
        label.SetText(
            FormatText("{0}/{1}", {kits.IsInventoryFull() ? "<color=red>" + owned + "</color>" : owned, limit}));
    };
    refresh();
    kits.Events().KitInventoryReceivedEvent.Join(label, [refresh](const std::vector<Kit*>&) { refresh(); });
    kits.Events().KitDeletedEvent.Join(label, [refresh](Kit&) { refresh(); });
    return counter;
}

OrvelWidget& KitInventoryCounter::CreateInCorner(GameMenuContext& context) {
    auto& counter = Create(context);
    counter.SetSize(Fixed(7));
    auto& row = Row(OrvelSpacer::Create(), counter);
    row.SetSize(Fixed(HEIGHT));
    return Column(OrvelSpacer::Create(), row);
}

}
