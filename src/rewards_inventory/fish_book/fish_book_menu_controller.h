// Opens the fish book that the game mode uses, and handles its buttons.
#pragma once

#include "engine/component.h"
#include "gamedata/fish_database.h"
#include "protocol/pending_request.h"

namespace tidewake {

class GameMenuContext;
class OrvelButton;

class FishBookMenuController : public Component {
public:
    FishBookMenuController& Setup(GameMenuContext& context);
    void ShowFishBookMenu();

    // Upgrades a species. Icons of the experience and the cash that the player receives fly from the button to the HUD.
    // Returns false if the upgrade isn't possible, or if an earlier upgrade is still pending.
    bool OnUpgradeFishClicked(const FishConfig& fish, const OrvelButton& button);
    // True while an upgrade is pending. Until the server replies, the cost of the next upgrade isn't known.
    bool AwaitsLevel() const { return _newLevel.IsOpen(); }

private:
    void ShowFish(const FishConfig& fish);

    GameMenuContext* _context = nullptr;
    PendingRequest _newLevel; // the last request for an upgrade
};

}
