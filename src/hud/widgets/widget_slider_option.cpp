#include "hud/widgets/widget_slider_option.h"

#include "ui/orvel_layout.h"

namespace tidewake {

namespace {

const StyleRef SliderStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.FillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, OrvelSettings::ColorGreen);
        data.IndicatorRendererDescriptor = Sprite("Icons/iconFloatPrefab", WHITE, OrvelStretch::FullRatio);
    });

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

}
