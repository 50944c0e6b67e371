// What the backend client tells the rest of the game.
#pragma once

#include "backend/session.h"
#include "backend/user.h"
#include "engine/event.h"

namespace tidewake {

enum class OnlineStatus : int32_t { Unknown, Online, Offline };

struct BackendEvents {
    Event<OnlineStatus> BackendStatusChangedEvent; // only on a change
    Event<const std::string&> BackendErrorEvent;   // the reason of the fatal alert
    Event<const std::shared_ptr<User>&, const std::shared_ptr<const Session>&> UserLoggedInEvent;
    Event<const std::shared_ptr<User>&> UserPlayerInfoChangedEvent; // the backend's new copy
};

}
