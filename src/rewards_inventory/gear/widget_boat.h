// A preview of a player's boat, with the fisher in it, for menus. It isn't part of the game world.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class KitLoadout;

struct WidgetBoat {
    static OrvelWidget& Create(const KitLoadout& loadout);
};

}
