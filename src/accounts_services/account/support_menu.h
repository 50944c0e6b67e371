// Contacts the game's support by e-mail. The mail already states the player's ID, the game's version and the device.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

struct SupportContact {
    static void Open(GameMenuContext& context); // opens an e-mail; testers first see details of the session
    static std::string CreateContactUsLink(GameMenuContext& context);
};

class SupportMenuView : public OrvelView {
public:
    static SupportMenuView& Create(GameMenuContext& context);
};

}
