#include "accounts_services/sign_in/registration_styles.h"

#include "hud/widgets/menu_styles.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

// The picture of the sea behind the sign-in screens. It always fills the screen, so a wide screen shows only the middle
// of the picture.
struct Backdrop : OrvelWidget {
    void LayoutBackground() override {
        constexpr float RATIO = 9.f / 16;
        float width = std::max(ZoneWidth(), ZoneHeight() * RATIO);
        if (OrvelRenderer* picture = GetBackground()) picture->SetRect({0, 0, width, width / RATIO});
    }
};

}

const StyleRef& RegistrationLook::BoxBackgroundStyle() {
    static const StyleRef style = MenuStyles::Box({.Background = Slice9("Background/Slice9PanelPrefab")});
    return style;
}

const StyleRef& RegistrationLook::HeaderBackgroundStyle() {
    static const StyleRef style =
        MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkPrefab", WHITE.WithAlpha(0.6f))});
    return style;
}

const StyleRef& RegistrationLook::HeaderTextStyle() {
    static const StyleRef style =
        MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel, .Alignment = OrvelAlign::Left});
    return style;
}

void RegistrationLook::AddBackdrop(OrvelView& view) {
    static const StyleRef MenuBackgroundStyle =
        MenuStyles::Box({.Background = Sprite("Menu/menuBackgroundPrefab", WHITE, OrvelStretch::Full)});
    view.DisableNotchPadding();
    // The backdrop is behind the widgets that the view already has.
    view.Add(OrvelUtil::Create<Backdrop>(MenuBackgroundStyle)).SetZOffset(0);
}

WidgetHorizontalSpacer& RegistrationLook::AddScreen(OrvelView& view) {
    static const StyleRef SpacerStyle = MenuStyles::Box({.Padding = OrvelSpacingInfo(Fixed(0.75f))});
    AddBackdrop(view);
    auto& column = view.Add(WidgetHorizontalSpacer::Create(SpacerStyle, 35));
    column.Add(OrvelIcon::Create("Menu/menuLogoPrefab")).SetMargin(Fluid(0.05f));
    return column;
}

void RegistrationLook::Lower(OrvelWidget& form, float units) {
    form.SetMargin({Fixed(units), Fixed(-units), Fixed(0), Fixed(0)});
}

}
