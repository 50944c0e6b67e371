// What the backend's managers need from the context that owns them.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

class IBackendSink {
public:
    virtual ~IBackendSink() = default;
    // Logs the failure. If its status is 401, also shows an alert that restarts the game.
    virtual void Error(const BackendAPI& api, const BackendRequest& br) = 0;
    // Shows an alert that restarts the game. The reason is for analytics.
    virtual void FatalError(const std::string& message, const std::string& reason) = 0;
    // Tells the player to update the game. If the url isn't empty, the player can get the update there.
    virtual void ForceUpdate(const std::string& url) = 0;
    virtual std::shared_ptr<User> CurrentUser() const = 0; // null or without an id before the first login
    virtual BackendEvents& Events() = 0;

    bool IsCurrentUserValid() const {
        std::shared_ptr<User> user = CurrentUser();
        return user && !user->Uid.empty();
    }
};

// Provides the token to which this device's push messages are sent.
class IPushTokenSource {
public:
    virtual ~IPushTokenSource() = default;
    virtual std::string PushToken() const = 0; // empty until the device has a token
    virtual Event<const std::string&>& TokenReceivedEvent() = 0;
};

}
