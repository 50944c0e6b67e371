// The permission to track the player for ads, which some devices require. There, the game explains the reason first,
// and then the device asks. This device requires no permission, so the player is never asked.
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
