#include "rewards_inventory/gear/choose_kit_type_menu_view.h"

#include "app/session/game_context.h"
#include "app/session/inline_sprites.h"
#include "common/enum_util.h"
#include "fishing/gear/kit_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_ticker.h"
#include "rewards_inventory/gear/widget_boat.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

// The slots in display order, the most important ones at the top
constexpr std::array SHOWN_SLOTS{GoodsType::Rod,    GoodsType::Reel, GoodsType::Gloves,
                                 GoodsType::Fisher, GoodsType::Boat, GoodsType::Hat};
static_assert(std::ranges::is_permutation(SHOWN_SLOTS, GEAR_SLOTS), "each slot has a button");

constexpr float SlotSize = 12, PreviewBoxSize = 10, TickerSize = 2; // layout units

const StyleRef PreviewStyle = MenuStyles::Box(
    {.Background = Slice9(OrvelSettings::Slice9PanelInsert), .Padding = OrvelSpacingInfo(Fixed(0.25f))});
const StyleRef SummaryLayoutStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab", WHITE.WithAlpha(0.2f))});
const StyleRef AttributeSummaryTitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel});
const StyleRef AttributeSummaryStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel});

std::string TitleOf(FishingAttribute attribute) {
    return FormatText("txt_fishingAttribute{0}Title", {EnumUtil::Name(attribute)});
}

std::string GetAttributeValueString(FishingAttribute attribute, float value, const LocalizationManager& texts) {
    std::string format = FormatText("txt_fishingAttribute{0}AttributeCompact", {EnumUtil::Name(attribute)});
    return FormatText("<size=+4>{0}</size> {1}",
                      {InlineSprites::FromFishingAttribute(attribute), texts.GetString(format, {"", value})});
}

}

ChooseKitTypeMenuView& ChooseKitTypeMenuView::Create(GameMenuContext& context, const KitLoadout& kitLoadout,
                                                     std::function<void()> onDismiss) {
    auto& view = OrvelView::Create<ChooseKitTypeMenuView>(context.Canvas());
    view._context = &context;
    view._kitLoadout = &kitLoadout;
    auto& popup =
        view.Add(WidgetPopup::Create(context.Canvas(), "txt_chooseKitTypeTitle", WidgetPopup::POPUP_SIZE_BIG));
    popup.AddCloseButton(onDismiss);
    popup.AddOutsideAction(onDismiss);

    view._boatHolder = &OrvelSpacer::Create();
    auto& preview = OrvelSpacer::Create();
    preview.Add(*view._boatHolder);
    preview
        .Add(Row(view.CreateSummary({FishingAttribute::LineTensionMax, FishingAttribute::OvertensionResistance,
                                     FishingAttribute::ReelingSpeed}),
                 OrvelSpacer::Create(),
                 view.CreateSummary(
                     {FishingAttribute::CastDistanceMax, FishingAttribute::LineLength, FishingAttribute::CriticalHit})))
        .SetZOffset(-1);
    view._previewBox = &OrvelSpacer::Create(PreviewStyle);
    view._previewLayout = &view._previewBox->Add(Column(preview));

    view.GetMoreButton = &OrvelButton::Create("txt_getMoreGearButton");
    view.GetMoreButton->Label()->SetMargin(Fixed(5), OrvelSize::Default());
    MenuStyles::AddIconAtLeft(*view.GetMoreButton, "Icons/iconChestCommonPrefab");
    view.GetMoreButton->SetMargin(Fixed(0.25f)).SetSize(Fixed(MenuConstants::ButtonHeight));
    auto& viewport = OrvelViewport::Create(OrvelSettings::TransparentStyle());
    viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1)).Add(view.CreateSlots());
    auto& counterPlace = OrvelSpacer::Create(Fixed(KitInventoryCounter::HEIGHT));
    popup.Add(Column(*view._previewBox, OrvelSpacer::Create(Fixed(0.25f)), *view.GetMoreButton,
                     OrvelSpacer::Create(Fixed(0.25f)), viewport, counterPlace));
    popup.Add(KitInventoryCounter::CreateInCorner(context));
    view.UpdateKitPreview();
    view.RefreshAttributes();

    KitEvents& events = context.Game().KitManager().Events();
    events.KitLoadoutUpdatedEvent.Join(view, [&view](const KitLoadout& loadout) {
        if (&loadout != view._kitLoadout) return;
        view.UpdateKitPreview();
        view.RefreshAttributes();
        view.RefreshButtons();
    });
    events.KitUpdatedEvent.Join(view, [&view](Kit&) { view.RefreshAttributes(); });
    return view;
}

OrvelWidget& ChooseKitTypeMenuView::CreateSummary(std::initializer_list<FishingAttribute> attributes) {
    auto& grid = OrvelGrid::Create(1, 3);
    for (FishingAttribute attribute : attributes) {
        auto& title = OrvelLabel::Create(AttributeSummaryTitleStyle, TitleOf(attribute));
        title.SetMargin({Fixed(-0.4f), Fixed(0.2f), Fixed(-0.2f), Fixed(-0.2f)});
        auto& value = OrvelLabel::Create(AttributeSummaryStyle, "");
        value.SetMargin({Fixed(-0.6f), Fixed(-0.4f), Fixed(-0.4f), Fixed(-0.4f)}).SetSize(Fluid(1.4f));
        _attributeValueLabels[attribute] = &value;
        auto& texts = Column(title, value);
        texts.SetMargin({Fixed(-0.35f), Fixed(0), Fixed(-0.2f), Fixed(-0.2f)}).SetPadding(Fixed(0.2f));
        auto& box = grid.Add(OrvelSpacer::Create(SummaryLayoutStyle));
        box.SetMargin({Fixed(0.35f), Fixed(0.4f), Fixed(0.2f), Fixed(0.2f)});
        box.Add(texts);
    }
    grid.SetSize(Fixed(7));
    return grid;
}

OrvelWidget& ChooseKitTypeMenuView::CreateSlots() {
    constexpr int COLUMNS = 3, ROWS = (int(SHOWN_SLOTS.size()) + COLUMNS - 1) / COLUMNS;
    auto& grid = OrvelGrid::Create(COLUMNS, ROWS);
    for (GoodsType type : SHOWN_SLOTS) {
        Kit* kit = _kitLoadout->GetKit(type);
        if (!kit) continue;
        auto& button = grid.Add(KitInventoryButton::Create(*_context, *kit));
        auto& badge = button.Add(KitInventoryBadgeWidget::Create(_context->Game().KitManager(), type));
        badge.SetZOffset(-1);
        button.AddCallback([this, type, &badge] {
            badge.SetVisible(false);
            KitClickedEvent.Raise(type);
        });
        _buttonKit[type] = &button;
    }
    grid.SetSize(Fixed(ROWS * SlotSize));
    return grid;
}

OrvelWidget* ChooseKitTypeMenuView::GetGearButton(GoodsType gearType) const {
    auto found = _buttonKit.find(gearType);
    return found == _buttonKit.end() ? nullptr : found->second;
}

void ChooseKitTypeMenuView::UpdateKitPreview() {
    _boatHolder->Clear();
    _boatHolder->Add(WidgetBoat::Create(*_kitLoadout));
}

void ChooseKitTypeMenuView::RefreshAttributes() {
    for (auto& [attribute, label] : _attributeValueLabels)
        label->SetText(GetAttributeValueString(attribute, _kitLoadout->GetAttributeValue(attribute),
                                               _context->Game().Localization()));
    std::string news = GetTickerText();
    if (news.empty() && _ticker) std::exchange(_ticker, nullptr)->Destroy();
    if (!news.empty() && !_ticker) {
        _ticker = &_previewLayout->Add(WidgetTicker::Create(OrvelSettings::DefaultStyle()));
        _ticker->SetSize(Fixed(TickerSize));
    }
    if (_ticker) _ticker->SetText(news);
    _previewBox->SetSize(Fixed(PreviewBoxSize + (_ticker ? TickerSize : 0)));
}

void ChooseKitTypeMenuView::RefreshButtons() {
    for (auto& [type, button] : _buttonKit)
        if (Kit* kit = _kitLoadout->GetKit(type)) button->ChangeKit(*kit);
}

std::string ChooseKitTypeMenuView::GetTickerText() const {
    const LocalizationManager& texts = _context->Game().Localization();
    std::string line;
    auto add = [&](const std::string& title, const std::string& value) {
        line += FormatText("  <size=80%>{0}</size>: {1}  ", {texts.GetString(title), value});
    };
    for (FishingAttribute attribute : EnumUtil::Values<FishingAttribute>()) {
        float value = _kitLoadout->GetAttributeValue(attribute);
        if (attribute != FishingAttribute::None && !_attributeValueLabels.contains(attribute) && value > 0)
            add(TitleOf(attribute), GetAttributeValueString(attribute, value, texts));
    }
    for (const Kit* kit : _kitLoadout->Kits())
        if (const Effect* effect = kit ? kit->GetCosmeticEffect() : nullptr; effect && effect->Level > 0)
            add("txt_gearType" + std::string(EnumUtil::Name(kit->GearConfig().Type)), effect->ToString(texts));
    return line;
}

}
