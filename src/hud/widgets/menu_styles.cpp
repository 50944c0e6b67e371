#include "hud/widgets/menu_styles.h"

#include "ui/orvel_icon.h"
#include "ui/orvel_settings.h"

namespace tidewake {

using State = OrvelWidgetState;

const StyleRef& MenuStyles::ShopButton() {
    static const StyleRef style = OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPrefab");
        data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonShopPressedPrefab");
        data.Padding = OrvelSpacingInfo(Fixed(0), Fixed(0.4f), Fixed(0), Fixed(0));
    });
    return style;
}

const StyleRef& MenuStyles::QuietButton() {
    static const StyleRef text = Text({.Font = OrvelSettings::FontMediumParagraph, .Color = OrvelSettings::ColorBrown});
    static const StyleRef style = OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonWhitePrefab");
        data.PressedBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonWhitePressedPrefab");
        data.ButtonLabelStyle = text;
    });
    return style;
}

const StyleRef& MenuStyles::ShopTab() {
    static const StyleRef text = Text({.Font = OrvelSettings::FontVerySmallLabel,
                                       .Alignment = OrvelAlign::Bottom,
                                       .Margin = {Fixed(0.5f), Fixed(0.1f)}});
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State& state) {
            bool on = state.IsSelected();
            data.ButtonBackgroundRendererDescriptor = data.PressedBackgroundRendererDescriptor =
                Slice9(on ? OrvelSettings::Slice9TabOn : OrvelSettings::Slice9TabOff);
            data.ButtonLabelStyle = text;
            data.Margin = OrvelSpacingInfo(Fixed(0.25f), Fixed(0));
            data.BackgroundMargin = OrvelSpacingInfo(Fixed(0), Fixed(on ? -0.03f : 0), Fixed(-0.1f), Fixed(-0.1f));
        });
    return style;
}

const StyleRef& MenuStyles::TextTab() {
    static const StyleRef text = Text({.Font = OrvelSettings::FontMediumLabel, .Margin = {Fixed(1), Fixed(0.1f)}});
    static const StyleRef style =
        OrvelStyle::On(ShopTab(), [](OrvelStyleData& data, const State&) { data.ButtonLabelStyle = text; });
    return style;
}

const StyleRef& MenuStyles::SmallLabel() {
    static const StyleRef style = Text({.Font = OrvelSettings::FontSmallLabel});
    return style;
}

const StyleRef& MenuStyles::PopupTitle() {
    static const StyleRef style =
        Text({.Gradient = OrvelSettings::PopupTitleGradient, .Margin = {Fixed(0.75f), Fixed(0)}});
    return style;
}

const StyleRef& MenuStyles::TextInput() {
    static const StyleRef text = Text({.Font = OrvelSettings::FontSmallParagraph,
                                       .Alignment = OrvelAlign::Left,
                                       .Color = BLACK,
                                       .Margin = OrvelSpacingInfo(Fixed(0.4f))});
    static const StyleRef style =
        OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State& state) {
            data.Alignment = OrvelAlign::Left;
            data.TextFieldBackgroundRendererDescriptor = Slice9(
                OrvelSettings::Slice9Background, state.IsInteractable() ? WHITE : OrvelSettings::ColorDisabledPaper);
            data.TextFieldLabelStyle = text;
        });
    return style;
}

// Copies the sizes, because widgets must not share an OrvelSize.
static OrvelSpacingInfo CopyOf(const OrvelSpacingInfo& spacing) {
    if (spacing.IsDefault()) return {};
    auto copy = [](const SizeRef& size) { return std::make_shared<OrvelSize>(*size); };
    return {copy(spacing.Top()), copy(spacing.Bottom()), copy(spacing.Left()), copy(spacing.Right())};
}

StyleRef MenuStyles::Box(BoxLook look) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [look = std::move(look)](OrvelStyleData& data, const State&) {
        data.BackgroundRendererDescriptor = look.Background;
        data.Padding = CopyOf(look.Padding);
        data.Margin = CopyOf(look.Margin);
        data.BackgroundMargin = CopyOf(look.BackgroundMargin);
    });
}

StyleRef MenuStyles::Text(TextLook look) {
    return OrvelStyle::On(OrvelSettings::DefaultStyle(), [look = std::move(look)](OrvelStyleData& data, const State&) {
        data.FontName = look.Font;
        data.Alignment = look.Alignment;
        if (look.Color) data.FontColor = look.Color;
        data.FontGradient = look.Gradient;
        data.Padding = CopyOf(look.Padding);
        data.Margin = CopyOf(look.Margin);
        data.Offset = look.Offset;
        data.LineSpacing = look.LineSpacing;
    });
}

StyleRef MenuStyles::Paragraph(const char* font, OrvelAlign alignment) {
    return Text({.Font = font, .Alignment = alignment, .Color = BLACK});
}

StyleRef MenuStyles::Backdrop(Color color) { return Box({.Background = Plain(color)}); }

void MenuStyles::AddIconAtLeft(OrvelButton& button, const char* icon) {
    button.Add(OrvelIcon::Create(icon)).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.5f));
}

}
