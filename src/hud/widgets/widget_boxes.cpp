#include "hud/widgets/widget_boxes.h"

#include "engine/scene.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

const StyleRef ContentStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Panel)});
const StyleRef HeaderStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkBrownPrefab")});
const StyleRef TitleStyle = MenuStyles::Text({.Alignment = OrvelAlign::Left});
const StyleRef SelectorStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9SelectorPrefab"), .Margin = OrvelSpacingInfo(Fixed(-0.8f))});
const StyleRef SliderStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.FillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, OrvelSettings::ColorGreen);
        data.IndicatorRendererDescriptor = Sprite("Icons/iconFloatPrefab", WHITE, OrvelStretch::FullRatio);
    });

}

WidgetTitledBox& WidgetTitledBox::Create() {
    auto& box = OrvelUtil::Create<WidgetTitledBox>(ContentStyle);
    box.TitleLayout = &OrvelSpacer::Create(HeaderStyle);
    box.TitleLabel = &box.TitleLayout->Add(OrvelLabel::Create(TitleStyle, ""));
    box.TitleLabel->SetMargin(Fixed(0.75f), Fixed(0));
    auto& content = OrvelLayout::Create(OrvelDirection::Horizontal);
    content.SetMargin(Fixed(0.5f));
    box.Add(Column(*box.TitleLayout, content));
    box.TitleLayout->SetSize(Fixed(2.5f));
    box.ContentLayout = &content;
    return box;
}

void WidgetTitledBox::AddChild(OrvelWidget& child) {
    ContentLayout ? void(ContentLayout->Add(child)) : OrvelWidget::AddChild(child);
}

OrvelWidget& CreateSelector() {
    auto& pivot = OrvelPivot::Create({0, 0, -1});
    pivot.Add(OrvelSpacer::Create(SelectorStyle));
    return pivot;
}

OrvelButton& WidgetTabButton::Create(WidgetBadge* badge, std::string caption, const std::string& iconPath,
                                     StyleRef style) {
    auto& button = OrvelButton::Create(std::move(style), std::move(caption)).SetAnimated(false);
    if (!iconPath.empty()) button.Add(Column(OrvelIcon::Create(iconPath), OrvelSpacer::Create(Fixed(0.75f))));
    if (badge) button.Add(*badge);
    return button;
}

WidgetCheckbox& WidgetCheckbox::Create(std::string labelText) {
    auto& box = OrvelUtil::Create<WidgetCheckbox>(OrvelSettings::ButtonStyle());
    auto& icons = OrvelSpacer::Create();
    icons.Add(OrvelIcon::Create("Icons/iconCheckboxFalsePrefab"));
    box._checkedIcon = &icons.Add(OrvelIcon::Create("Icons/iconCheckboxTruePrefab"));
    box._checkedIcon->SetVisible(false);
    auto& label = OrvelLabel::Create(MenuStyles::SmallLabel(), std::move(labelText));
    box.Add(Row(icons, label));
    label.SetSize(Fluid(4));
    box.AddCallback([&box] { box.Toggle(); }).SetPadding(Fixed(0.5f));
    return box;
}

void WidgetCheckbox::SetChecked(bool isChecked) {
    _isChecked = isChecked;
    _checkedIcon->SetVisible(isChecked);
    ToggleEvent.Raise(isChecked);
}

WidgetSliderOption& WidgetSliderOption::Create(const std::string& iconOnId, const std::string& iconOffId, float value) {
    auto& option = OrvelUtil::Create<WidgetSliderOption>(OrvelSettings::DefaultStyle());
    auto& icons = OrvelSpacer::Create();
    option._iconOn = &icons.Add(OrvelIcon::Create(iconOnId));
    option._iconOff = &icons.Add(OrvelIcon::Create(iconOffId));
    option.Slider = &OrvelSlider::Create(SliderStyle, OrvelDirection::Horizontal, value);
    option.Add(Row(icons, *option.Slider));
    option.Slider->SetSize(Fluid(5));
    option.Slider->OnSliderRatioChanged.Join(option, &WidgetSliderOption::RefreshIcons);
    option.RefreshIcons(value);
    return option;
}

void WidgetSliderOption::RefreshIcons(float value) {
    _iconOn->SetVisible(value > 0);
    _iconOff->SetVisible(value <= 0);
}

WidgetLoading& WidgetLoading::Create(float fixedSize, Color color) {
    auto& loading = OrvelUtil::Create<WidgetLoading>(OrvelSettings::DefaultStyle());
    loading._icon = &OrvelIcon::Create("Icons/iconLoadingWheelPrefab");
    loading._icon->SetColor(color);
    if (fixedSize > 0) {
        loading.Add(Column(OrvelSpacer::Create(), *loading._icon, OrvelSpacer::Create()));
        loading._icon->SetSize(Fixed(fixedSize));
    } else {
        loading.Add(*loading._icon);
    }
    return loading;
}

// Like the hand of a clock, ten steps a second
void WidgetLoading::OnUpdate() {
    constexpr float STEP = 0.1f;
    _elapsedTime += Scene().Time().Step;
    if (_elapsedTime <= STEP) return;
    _elapsedTime -= STEP;
    _icon->SetRotation(_rotation -= 30);
}

WidgetFader& WidgetFader::Create() {
    auto& fader = OrvelUtil::Create<WidgetFader>(OrvelSettings::DefaultStyle());
    fader.SetVisible(false);
    return fader;
}

void WidgetFader::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    if (std::exchange(_firstLayout, false)) Start(FadeInCR());
}

Task WidgetFader::FadeInCR() {
    DoFadeChildren(*this, 0, 0);
    co_await NextFrame();
    SetVisible(true);
    if (_fadeDelay > 0) co_await Seconds(_fadeDelay);
    DoFadeChildren(*this, 1, _fadeDuration);
    co_await Seconds(_fadeDuration);
    if (_onFadeInCompletion) _onFadeInCompletion();
}

}
