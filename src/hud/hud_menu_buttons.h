// What stands in the HUD's menu: a way to every other menu.
#pragma once

#include "hud/widget_hud_menu.h"

namespace tidewake {

std::vector<HudMenuButton> CreateMenuButtons(GameMenuContext& context);

}
