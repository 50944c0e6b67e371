// Opens the fish book of the game mode, and does what its buttons ask for.
#pragma once

#include "engine/component.h"
#include "gamedata/fish_database.h"
#include "protocol/question.h"

namespace tidewake {

class GameMenuContext;
class OrvelButton;

class FishBookMenuController : public Component {
public:
    FishBookMenuController& Setup(GameMenuContext& context);
    void ShowFishBookMenu();

    // Icons fly from the button. False when the player lacks something for it, or a new level is still on its way.
    bool OnUpgradeFishClicked(const FishConfig& fish, const OrvelButton& button);
    bool AwaitsLevel() const { return _newLevel.IsOpen(); } // which changes what the next one costs

private:
    void ShowFish(const FishConfig& fish);

    GameMenuContext* _context = nullptr;
    Question _newLevel; // of a fish
};

}
