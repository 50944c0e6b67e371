// Some devices let a player forbid that ads recognise them. The game explains itself first; then the device asks.
#pragma once

#include "engine/event.h"

namespace tidewake {

class GameMenuContext;

class PlayerIDFAPermissionManager {
public:
    // What the device knows. A computer has nothing to ask for.
    enum class Status : uint8_t { NotNeeded, NotDetermined, Refused, Authorized };
    static inline Status DeviceStatus = Status::NotNeeded;
    static inline std::function<Status()> DeviceRequest;

    bool CanAskIDFAPermission() const { return IsStatusNotDetermined(); }
    bool IsStatusNotDetermined() const { return DeviceStatus == Status::NotDetermined; }
    bool IsStatusAuthorized() const { return DeviceStatus == Status::Authorized; }
    void AskIDFAPermission();
    Event<> IDFAAuthorizationStatusUpdatedEvent;
};

struct IDFAPermissionPopupController {
    static void MaybeAskForPermission(GameMenuContext& context);
};

}
