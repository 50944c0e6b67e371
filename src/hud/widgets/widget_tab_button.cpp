#include "hud/widgets/widget_tab_button.h"

#include "ui/orvel_layout.h"

namespace tidewake {

OrvelButton& WidgetTabButton::Create(WidgetBadge* badge, std::string caption, const std::string& iconPath,
                                     StyleRef style) {
    auto& button = OrvelButton::Create(std::move(style), std::move(caption)).SetAnimated(false);
    if (!iconPath.empty()) button.Add(Column(OrvelIcon::Create(iconPath), OrvelSpacer::Create(Fixed(0.75f))));
    if (badge) button.Add(*badge);
    return button;
}

}
