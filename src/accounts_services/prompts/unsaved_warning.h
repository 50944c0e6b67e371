// Warns the player if nothing can be saved on this device, for example because the disk is full. At the next start, the
// game would have forgotten the player's account.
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
