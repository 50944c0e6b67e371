// A player's boat with the fisher in it, as at sea, for a page of a menu. It takes no part in the game.
#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

class KitLoadout;

struct WidgetBoat {
    static OrvelWidget& Create(const KitLoadout& loadout);
};

}
