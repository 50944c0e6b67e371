// Buttons beside the sea that are there only while they have something to offer: messages, rewards of missions, a fish
// to raise.
#pragma once

#include "gamedata/fish_database.h"
#include "ui/orvel_button.h"

namespace tidewake {

class GameMenuContext;

class HudQuickButtons : public Component {
public:
    HudQuickButtons& Setup(GameMenuContext& context, OrvelWidget& column);

private:
    void RefreshInbox();
    void RefreshMissions();
    void RefreshFishUpgrade();
    OrvelButton& Show(OrvelButton*& place, const char* icon, float size, std::string badge,
                      std::function<void()> onClick);
    void Hide(OrvelButton*& place);

    GameMenuContext* _context = nullptr;
    OrvelWidget* _column = nullptr;
    OrvelButton *_inboxButton = nullptr, *_missionButton = nullptr, *_upgradeFishButton = nullptr;
    const FishConfig* _fishConfig = nullptr; // that can be raised
};

}
