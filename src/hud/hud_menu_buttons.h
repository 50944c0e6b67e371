// The buttons in the HUD's menu. Most of them open another menu.
#pragma once

#include "hud/widget_hud_menu.h"

namespace tidewake {

std::vector<HudMenuButton> CreateMenuButtons(GameMenuContext& context);

}
