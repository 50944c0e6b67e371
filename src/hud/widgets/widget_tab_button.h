// The button of a tab: a caption with an optional icon above it, and an optional badge in front of both.
#pragma once

#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_badge.h"
#include "ui/orvel_button.h"

namespace tidewake {

struct WidgetTabButton {
    static OrvelButton& Create(WidgetBadge* badge, std::string caption, const std::string& iconPath,
                               StyleRef style = MenuStyles::ShopTab());
};

}
