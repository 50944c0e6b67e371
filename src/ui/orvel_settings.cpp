#include "ui/orvel_settings.h"

#include "ui/orvel_slice9_renderer.h"

namespace tidewake {

using S = OrvelSettings;
using State = OrvelWidgetState;

DescriptorRef Slice9(const char* path, Color color) {
    return std::make_shared<OrvelSlice9RendererDescriptor>(path, color);
}
DescriptorRef Sprite(const char* path, Color color, OrvelStretch stretch) {
    return std::make_shared<OrvelSpriteRendererDescriptor>(path, color, stretch);
}
DescriptorRef Plain(Color color) { return std::make_shared<OrvelQuadRendererDescriptor>(color); }

// The functions below create new Fixed sizes on every call, because widgets must not share an OrvelSize.
static void FieldLabelLook(OrvelStyleData& data, const State&) {
    data.FontName = S::FontSmallParagraph;
    data.FontColor = BLACK;
    data.Alignment = OrvelAlign::Center;
    data.Margin = OrvelSpacingInfo(Fixed(0.4f));
}

static void DefaultLook(OrvelStyleData& data, const State& state) {
    Color tint = state.IsSelected() ? S::ColorSuperFontTop : WHITE;
    data.Alignment = OrvelAlign::Center;
    data.FontName = S::FontDefault;
    data.FontColor = state.IsInteractable() ? WHITE : Color{0.8f, 0.8f, 0.8f, 1};
    data.ButtonBackgroundRendererDescriptor = Slice9(S::Slice9Button1, tint);
    data.PressedBackgroundRendererDescriptor = Slice9(S::Slice9Button1Pressed, tint);
    data.DisabledBackgroundRendererDescriptor = Slice9(S::Slice9ButtonDisabled, tint);
    data.FillRendererDescriptor = Slice9(S::Slice9MeterFill, tint);
    data.BaseRendererDescriptor = Slice9(S::Slice9MeterBase, S::ColorMeterBaseDefault);
    data.MeterFillPadding = data.MeterFullFillPadding = {0.13f, 0.15f};
    data.IndicatorRendererDescriptor = Slice9(S::Slice9Button1);
    data.SliderThicknessPadding = 1.25f;
    data.TextFieldBackgroundRendererDescriptor = Slice9(S::Slice9Background);
    data.CursorRendererDescriptor = Sprite("Icons/iconTextCursorPrefab", WHITE, OrvelStretch::FullRatio);
    static const StyleRef fieldLabel = OrvelStyle::On(S::DefaultStyle(), FieldLabelLook);
    data.TextFieldLabelStyle = fieldLabel;
}

const StyleRef& S::DefaultStyle() {
    static const StyleRef style = OrvelStyle::On(nullptr, DefaultLook);
    return style;
}

const StyleRef& S::TransparentStyle() {
    static const StyleRef style = OrvelStyle::On(DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor = nullptr;
        data.PressedBackgroundRendererDescriptor = data.DisabledBackgroundRendererDescriptor = nullptr;
    });
    return style;
}

const StyleRef& S::ButtonStyle() {
    static const StyleRef style = OrvelStyle::On(DefaultStyle(), [](OrvelStyleData& data, const State& state) {
        float sunk = state.IsPressed() ? 0.18f : 0; // the label moves down with the button's face
        data.Padding = OrvelSpacingInfo(Fixed(sunk), Fixed(0.3f - sunk), Fixed(0), Fixed(0));
        // The picture is larger than the zone, above all at its lower edge.
        data.BackgroundMargin = OrvelSpacingInfo(Fixed(0), Fixed(-0.25f), Fixed(-0.15f), Fixed(-0.15f));
    });
    return style;
}

const StyleRef& S::ButtonNegativeStyle() {
    static const StyleRef style = OrvelStyle::On(ButtonStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = Slice9(S::Slice9Button2);
        data.PressedBackgroundRendererDescriptor = Slice9(S::Slice9Button2Pressed);
    });
    return style;
}

const StyleRef& S::ButtonSpecialStyle() {
    static const StyleRef style = OrvelStyle::On(ButtonStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = Slice9(S::Slice9Button3);
        data.PressedBackgroundRendererDescriptor = Slice9(S::Slice9Button3Pressed);
    });
    return style;
}

const StyleRef& S::PanelStyle() {
    static const StyleRef style = OrvelStyle::On(DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = Slice9(S::Slice9Panel);
        data.Padding = OrvelSpacingInfo(Fixed(0.4f));
    });
    return style;
}

const StyleRef& S::PanelInsertStyle() {
    static const StyleRef style = OrvelStyle::On(DefaultStyle(), [](OrvelStyleData& data, const State& state) {
        data.BackgroundRendererDescriptor =
            Slice9(S::Slice9PanelInsert, state.IsInteractable() ? WHITE : S::ColorDisabledPaper);
        data.Padding = OrvelSpacingInfo(Fixed(0.18f));
    });
    return style;
}

}
