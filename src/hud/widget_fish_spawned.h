// A species that has just appeared, and how many of it.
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
