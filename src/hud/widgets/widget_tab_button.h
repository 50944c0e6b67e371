// The button of a tab: an icon above its caption, and a badge over both. Icon and badge are optional.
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
