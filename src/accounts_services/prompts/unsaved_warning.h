// Nothing is saved, as on a full disk: the next start would know neither the player nor his account.
#pragma once

#include "engine/component.h"

namespace tidewake {

class GameMenuContext;

class UnsavedWarning : public Component {
public:
    UnsavedWarning& Setup(GameMenuContext& context);

private:
    Task WarnCR(); // whenever the player has time for it, until that is over

    GameMenuContext* _context = nullptr;
};

}
