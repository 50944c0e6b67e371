// Shows a species that has just appeared, and the number of its fish.
#pragma once

#include "gamedata/fish_database.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"

namespace tidewake {

class WidgetFishSpawned : public OrvelWidget {
public:
    static WidgetFishSpawned& Create(const FishConfig& fish, int amount);
};

}
