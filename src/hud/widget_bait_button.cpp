#include "hud/widget_bait_button.h"

#include "common/text_format.h"
#include "hud/widgets/menu_styles.h"
#include "model/bait_multiplier.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

constexpr float BAIT_SIZE = 4, STRIP_HEIGHT = 1.1f, MULTIPLIER_SIZE = 1.8f; // layout units

const StyleRef MultiplierStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.ButtonBackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Background, {0.5f, 0.5f, 0.5f, 0.8f});
        data.PressedBackgroundRendererDescriptor = Slice9(OrvelSettings::Slice9Background, {0.8f, 0.8f, 0.8f, 0.8f});
        data.ButtonLabelStyle = MenuStyles::SmallLabel();
    });
// The face of a pressed button sinks, but the strip on it doesn't. So the upper edge stays where it is.
const StyleRef BaitStyle =
    OrvelStyle::On(MenuStyles::ShopButton(), [](OrvelStyleData& data, const OrvelWidgetState& state) {
        constexpr float SINKS = 0.18f; // layout units
        if (state.IsPressed()) data.BackgroundMargin.SetTop(Fixed(-SINKS));
    });
const StyleRef BackgroundForMultiplierStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background, {0, 0, 0, 0.8f})});
}

WidgetBaitButton& WidgetBaitButton::Create(bool featureBaitMultiplier, int baitMultiplier) {
    auto& widget = OrvelUtil::Create<WidgetBaitButton>(OrvelSettings::DefaultStyle());
    widget._featureBaitMultiplier = featureBaitMultiplier;
    widget._baitMultiplier = std::max(1, baitMultiplier);
    widget._widgetLayout = &widget.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    widget._widgetLayout->_activeLayoutWarning = false;
    widget._baitButton = &widget._widgetLayout->Add(OrvelButton::Create(BaitStyle));
    widget._baitButton->AddCallback([&widget] { widget.BaitButtonClickedEvent.Raise(); }).SetPadding(Fixed(0.25f));
    widget._baitButton->SetSize(Fixed(BAIT_SIZE));
    widget.ShowButtons(false);
    return widget;
}

void WidgetBaitButton::SetBait(BaitItem newBait, const BaitConfig& baitConfig) {
    bool isAnother = std::exchange(_baitConfig, &baitConfig) != &baitConfig;
    if (isAnother) {
        if (_baitWidget) _baitWidget->Destroy();
        if (_rarityStrip) _rarityStrip->Destroy();
        _rarityStrip = &_baitButton->Add(CreateRarityStrip(baitConfig.Rarity, STRIP_HEIGHT));
        _rarityStrip->SetMargin({Fixed(-0.15f), Fixed(0), Fixed(-0.2f), Fixed(-0.2f)});
        _baitWidget = &_baitButton->Add(WidgetGoodsBait::CreateInventory(newBait, &baitConfig));
        _baitWidget->RemoveIconBackground();
        _baitWidget->SetRarityLabelMargin(Fixed(0.1f), Fixed(0));
        _baitWidget->SetAmountLabelMargin(Fixed(0.2f), Fixed(0.1f));
    }
    _baitWidget->UpdateBait(newBait);
    // SetBait is called for each new hook. Close the tray only if the kind of bait has changed.
    if (isAnother) ShowButtons(false);
}

void WidgetBaitButton::UpdateBaitCount(BaitItem bait) {
    if (_baitWidget) _baitWidget->UpdateBait(bait);
}

void WidgetBaitButton::UpdateBaitMultiplier(int baitMultiplier) {
    _baitMultiplier = std::max(1, baitMultiplier);
    if (!_isOpen && !_multiplierButtons.empty()) _multiplierButtons[0]->SetText(FormatText("X{0}", {_baitMultiplier}));
}

OrvelButton& WidgetBaitButton::AddMultiplier(int value) {
    auto& button = _widgetLayout->Add(OrvelButton::Create(MultiplierStyle, FormatText("X{0}", {value})));
    button.SetSize(Fixed(MULTIPLIER_SIZE)).SetPadding(Fixed(0)).SetMargin(Fixed(0));
    _multiplierButtons.push_back(&button);
    return button;
}

// Shows the chosen multiplier, or all of them if isOpen. Endless bait has none, because it is never used up.
void WidgetBaitButton::ShowButtons(bool isOpen) {
    bool multiplies = _featureBaitMultiplier && _baitConfig && !_baitConfig->IsInfinite;
    _isOpen = isOpen && multiplies;
    for (OrvelButton* button : _multiplierButtons) button->Destroy();
    _multiplierButtons.clear();
    if (_isOpen) {
        for (int value : BAIT_MULTIPLIERS)
            AddMultiplier(value).AddCallback([this, value] {
                MultiplierSelectedEvent.Raise(value);
                UpdateBaitMultiplier(value);
                ShowButtons(false);
            });
    } else if (multiplies) {
        OrvelButton& chosen = AddMultiplier(_baitMultiplier);
        chosen.AddCallback([this] { ShowButtons(true); });
        auto& arrow = chosen.Add(OrvelIcon::Create("Icons/trayIconPrefab"));
        arrow.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Right).SetMargin(Fixed(0.4f));
    }
    _widgetLayout->SetStyle(multiplies ? BackgroundForMultiplierStyle : OrvelSettings::DefaultStyle());
    SetSize(Fixed(BAIT_SIZE + MULTIPLIER_SIZE * float(_multiplierButtons.size())));
    if (Parent()) Parent()->SetChildLayoutDirty();
}

void WidgetBaitButton::CloseTrayUnless(const FingerRef& finger) {
    if (!TouchIsInZone(finger->Touch)) CloseTray();
}

bool WidgetBaitButton::CloseTray() {
    bool wasOpen = _isOpen;
    if (wasOpen) ShowButtons(false);
    return wasOpen;
}

}
