// Some devices let a player forbid that ads recognise them. The game explains itself first; then the device asks. This
// one has nothing to ask for.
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
