// A species as menus draw it, before a disc of water, with its stars: black until the player has caught one.
#pragma once

#include "gamedata/fish_database.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

class WidgetFishVisual : public OrvelWidget {
public:
    static WidgetFishVisual& Create(const FishConfig& fish, bool isCaught, float starSize);
    void SetCaught(bool isCaught) { _drawing->SetColor(isCaught ? WHITE : BLACK); }
    void Jump(); // for joy

private:
    OrvelPrefab* _drawing = nullptr;
};

// The photo that the player keeps of a species; none when there is none.
OrvelIcon* CreateFishPhoto(const std::string& pictureName);

}
