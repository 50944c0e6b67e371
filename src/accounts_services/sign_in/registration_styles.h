// The common look of the sign-in screens and of rewarded ads.
#pragma once

#include "hud/widgets/widget_horizontal_spacer.h"
#include "ui/orvel_view.h"

namespace tidewake {

struct RegistrationLook {
    static const StyleRef& BoxBackgroundStyle();
    static const StyleRef& HeaderBackgroundStyle();
    static const StyleRef& HeaderTextStyle();

    static void AddBackdrop(OrvelView& view); // a picture of the sea, for screens without a game behind them
    // Adds the backdrop and a centred column with the game's logo. Returns the column, for the rest of the screen.
    static WidgetHorizontalSpacer& AddScreen(OrvelView& view);
    // Moves a form down in the column that AddScreen returns, so that it doesn't hide the boat, the fisher and the
    // lighthouse in the backdrop.
    static void Lower(OrvelWidget& form, float units);
};

}
