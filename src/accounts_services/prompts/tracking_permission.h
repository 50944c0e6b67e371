// The permission to track the player for ads. On devices that require it, the game explains the reason before the
// device asks. The platforms that this game supports don't require it, so the player is never asked.
#pragma once

#include "engine/event.h"

namespace tidewake {

class GameMenuContext;

class PlayerIDFAPermissionManager {
public:
    bool CanAskIDFAPermission() const { return false; }
    bool IsStatusNotDetermined() const { return false; }
    bool IsStatusAuthorized() const { return false; }
    void AskIDFAPermission() {}
    Event<> IDFAAuthorizationStatusUpdatedEvent;
};

struct IDFAPermissionPopupController {
    static void MaybeAskForPermission(GameMenuContext& context);
};

}
