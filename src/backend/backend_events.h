// Events that tell the rest of the game about the backend.
#pragma once

#include "backend/session.h"
#include "backend/user.h"
#include "engine/event.h"

namespace tidewake {

enum class OnlineStatus : int32_t { Unknown, Online, Offline };

struct BackendEvents {
    Event<OnlineStatus> BackendStatusChangedEvent; // any HTTP reply counts as online
    Event<const std::string&> BackendErrorEvent;   // the reason for the fatal alert, for analytics
    Event<const std::shared_ptr<User>&, const std::shared_ptr<const Session>&> UserLoggedInEvent;
    Event<const std::shared_ptr<User>&> UserPlayerInfoChangedEvent; // the user as stored on the backend
};

}
