#include "hud/widget_hud_menu.h"

#include "app/session/game_context.h"
#include "common/game_version.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_badge_news.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

namespace {

constexpr float ButtonHeight = 4, SeparatorHeight = 0.3f, SLIDE = 0.15f;
constexpr float PanelWidth = 64 / 3.f; // two thirds of an upright phone's width, and no wider on a wide screen

// The negative margin extends the dimmed background to the part of the screen beside a phone's notch.
const StyleRef BackgroundOverlayStyle =
    MenuStyles::Box({.Background = Plain(OrvelSettings::SemiTransparent), .Margin = OrvelSpacingInfo(Fixed(-2.5f))});
const StyleRef PanelStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9WindowFramePrefab"),
                                             .Padding = {Fixed(0), Fixed(0), Fixed(1), Fixed(0)},
                                             .Margin = {Fixed(-1), Fixed(-1), Fixed(0), Fixed(-1)}});
const StyleRef PanelContentStyle = MenuStyles::Box(
    {.Background = Slice9(MenuStyles::ShortPage), .Padding = {Fixed(1.5f), Fixed(1.5f), Fixed(0.5f), Fixed(1.5f)}});
const StyleRef ButtonStyle =
    OrvelStyle::On(OrvelSettings::TransparentStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.Margin = OrvelSpacingInfo(Fixed(0), Fixed(0.25f));
    });
const StyleRef GameVersionStyle = MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph, .Color = Hex(0x57402D)});

}

WidgetHudMenu& WidgetHudMenu::Create(GameMenuContext& context, std::vector<HudMenuButton> buttons) {
    auto& menu = OrvelUtil::Create<WidgetHudMenu>(OrvelSettings::DefaultStyle());
    menu._context = &context;
    menu._menuItems = std::move(buttons);
    std::ranges::stable_sort(menu._menuItems, {}, &HudMenuButton::Priority);

    menu._backgroundOverlay = &menu.Add(OrvelSpacer::Create(BackgroundOverlayStyle));
    menu._outsideButton = &OrvelButton::Create(OrvelSettings::TransparentStyle());
    menu._outsideButton->AddCallback([&menu] { menu.Hide(); }).SetPadding(Fixed(0.5f)).SetSize(Fluid(2));
    auto& close = OrvelButton::Create();
    close.AddCallback([&menu] { menu.Hide(); }).SetAlignment(OrvelAlign::Top);
    close.SetConstraint(OrvelConstraint::Square).SetSize(Fixed(4));
    close.Add(OrvelIcon::Create("Icons/rightArrowPrefab")).SetMargin(Fixed(0.6f));
    menu._outsideButton->Add(Row(OrvelSpacer::Create(), close));
    menu._mainLayout = &menu.Add(Row(*menu._outsideButton, menu.CreatePanel()));
    menu.SetVisible(false);
    return menu;
}

OrvelWidget& WidgetHudMenu::CreatePanel() {
    auto& panel = OrvelSpacer::Create(PanelStyle, Fixed(PanelWidth));
    auto& content = panel.Add(OrvelLayout::Create(PanelContentStyle, OrvelDirection::Vertical));
    content.Add(OrvelLabel::Create(MenuStyles::PopupTitle(), "txt_hudMenuTitle")).SetSize(Fixed(4));
    content.Add(OrvelSpacer::Create(Fixed(1)));
    _buttonsLayout = &content.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    _buttonsLayout->SetMargin(Fixed(0.4f), OrvelSize::Default());
    for (const HudMenuButton& item : _menuItems) AddButton(item);
    content.Add(OrvelLabel::Create(GameVersionStyle, "txt_userAccountCode", {_context->Game().PlayerUID()}))
        .SetSize(Fixed(2));
    content.Add(OrvelLabel::Create(GameVersionStyle, "Version: {0}", {GameVersion::GetVersionAndBuild()}))
        .SetSize(Fixed(2));
    return panel;
}

void WidgetHudMenu::AddButton(const HudMenuButton& menuItem) {
    auto& icon = OrvelIcon::Create(menuItem.Icon);
    icon.SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(0.2f));
    auto& label = OrvelLabel::Create(menuItem.Label);
    label.SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.25f), Fluid(0.25f));
    auto& button = _buttonsLayout->Add(OrvelButton::Create(ButtonStyle));
    button.SetSize(Fixed(ButtonHeight));
    button.Add(Row(icon, label));
    WidgetBadgeNews* badge = nullptr;
    if (menuItem.News) {
        badge = &WidgetBadgeNews::Create(menuItem.News);
        auto& line = Row(OrvelSpacer::Create(), *badge);
        badge->SetSize(Fixed(1.6f));
        line.SetSize(Fixed(1.6f));
        button.Add(Column(OrvelSpacer::Create(), line, OrvelSpacer::Create())).SetZOffset(-0.5f);
        _badges.push_back(badge);
    }
    button.AddCallback([this, badge, clicked = menuItem.OnButtonClicked] {
        clicked();
        Hide();
        if (badge) badge->SetVisible(false);
    });
    _buttons.emplace_back(menuItem.Id, &button);
    auto& line = OrvelSlice9Renderer::Create(_context->Canvas().MaterialCache(), "Slice9/Slice9SeparatorPrefab");
    _buttonsLayout->Add(OrvelIcon::Create(line))
        .SetMargin({OrvelSize::Default(), OrvelSize::Default(), Fixed(-0.8f), Fixed(-2)})
        .SetSize(Fixed(SeparatorHeight));
}

OrvelButton* WidgetHudMenu::GetButton(HudMenuButtonId id) const {
    for (auto& [known, button] : _buttons)
        if (known == id) return button;
    return nullptr;
}

std::string WidgetHudMenu::GetNews() const {
    for (const HudMenuButton& item : _menuItems)
        if (item.News && !item.News().empty()) return "!";
    return "";
}

void WidgetHudMenu::UpdateBadges() {
    for (WidgetBadgeNews* badge : _badges) badge->UpdateVisibility();
    _context->Events.BadgeHudMenuVisibilityChangedEvent.Raise();
}

// If the screen isn't high enough for all buttons, they shrink to fit.
void WidgetHudMenu::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    _home = _mainLayout->Object().Position().X;
    if (_buttons.empty() || !Canvas()) return;
    auto count = float(_buttons.size());
    float free = _buttonsLayout->ZoneHeight() / Canvas()->Camera().ReferenceRatio;
    float height = std::min((free - count * SeparatorHeight) / count, ButtonHeight);
    for (auto& [id, button] : _buttons)
        if (height > 0 && button->Size()->Units() != height) button->SetSize(Fixed(height));
}

void WidgetHudMenu::Show() { Start(ShowCR()); }

Task WidgetHudMenu::ShowCR() {
    SetInteractableRecursive(false);
    SetVisible(true);
    SceneObject& panel = _mainLayout->Object();
    auto place = [&](float x) { panel.SetPosition({x, panel.Position().Y, panel.Position().Z}); };
    place(_home + _mainLayout->ZoneWidth());
    DOFade(*_backgroundOverlay, 0, 0);
    co_await NextFrame();
    DOFade(*_backgroundOverlay, OrvelSettings::SemiTransparent.A, 0.1f);
    Tweens::MoveX(panel, SLIDE, _home);
    co_await Seconds(SLIDE);
    SetInteractableRecursive(true);
}

void WidgetHudMenu::Hide() {
    SetInteractableRecursive(false);
    Tweens::MoveX(_mainLayout->Object(), SLIDE, _home + _mainLayout->ZoneWidth()).Then([this] { SetVisible(false); });
    DOFade(*_backgroundOverlay, 0, SLIDE);
}

void WidgetHudMenu::ApplyVisibility(bool visible) {
    OrvelWidget::ApplyVisibility(visible);
    // ApplyVisibility is also called when any widget is added to the HUD.
    if (visible == std::exchange(_isShown, visible)) return;
    visible ? _outsideButton->SetClickTriggerOnEscape() : _outsideButton->RemoveClickTrigger();
    _context->Events.HudMenuVisibilityChangedEvent.Raise(visible);
}

}
