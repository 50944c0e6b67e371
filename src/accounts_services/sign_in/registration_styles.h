// The common look of the screens on which a player signs in, and of the film that pays.
#pragma once

#include "hud/widgets/widget_horizontal_spacer.h"
#include "ui/orvel_view.h"

namespace tidewake {

struct RegistrationLook {
    static const StyleRef& BoxBackgroundStyle();
    static const StyleRef& HeaderBackgroundStyle();
    static const StyleRef& HeaderTextStyle();

    static void AddBackdrop(OrvelView& view); // the sea, where no game lies behind a screen
    // The backdrop and the centred column with the game's logo, for the rest of the screen to go below
    static WidgetHorizontalSpacer& AddScreen(OrvelView& view);
    // Moves a form down from its place in that column, so that boat, fisher and lighthouse can be seen above it
    static void Lower(OrvelWidget& form, float units);
};

}
