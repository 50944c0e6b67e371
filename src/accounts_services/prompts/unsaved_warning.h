// Warns the player if nothing can be saved on this device, for example because the disk is full. In that case, the game
// won't remember the player's account at its next start.
#pragma once

#include "engine/component.h"

namespace tidewake {

class GameMenuContext;

class UnsavedWarning : public Component {
public:
    UnsavedWarning& Setup(GameMenuContext& context);

private:
    Task WarnCR(); // repeats the warning until saving works again

    GameMenuContext* _context = nullptr;
};

}
