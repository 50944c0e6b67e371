// The way to the game's support: a mail that says who writes, and with what.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

struct SupportContact {
    static void Open(GameMenuContext& context); // testers see the session's data first
    static std::string CreateContactUsLink(GameMenuContext& context);
};

class SupportMenuView : public OrvelView {
public:
    static SupportMenuView& Create(GameMenuContext& context);
};

}
