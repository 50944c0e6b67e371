// A species as menus show it: its picture in front of a disc of water, with stars for its rarity. The picture is black
// until the player has caught one.
#pragma once

#include "gamedata/fish_database.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_prefab.h"

namespace tidewake {

class WidgetFishVisual : public OrvelWidget {
public:
    static WidgetFishVisual& Create(const FishConfig& fish, bool isCaught, float starSize);
    void SetCaught(bool isCaught) { _drawing->SetColor(isCaught ? WHITE : BLACK); }
    void Jump(); // celebrates a new level

private:
    OrvelPrefab* _drawing = nullptr;
};

// Creates an icon with the player's saved photo of a species. Null if there is none.
OrvelIcon* CreateFishPhoto(const std::string& pictureName);

}
