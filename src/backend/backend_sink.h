// What the backend's managers need of the context that owns them.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

class IBackendSink {
public:
    virtual ~IBackendSink() = default;
    virtual void Error(const BackendAPI& api, const BackendRequest& br) = 0;            // logs it; a 401 is fatal
    virtual void FatalError(const std::string& message, const std::string& reason) = 0; // the one alert that reboots
    virtual void ForceUpdate(const std::string& url) = 0;  // none when the backend gave none that may be opened
    virtual std::shared_ptr<User> CurrentUser() const = 0; // none, or without an id, before the first login
    virtual BackendEvents& Events() = 0;

    bool IsCurrentUserValid() const {
        std::shared_ptr<User> user = CurrentUser();
        return user && !user->Uid.empty();
    }
};

// Where this device's push messages go.
class IPushTokenSource {
public:
    virtual ~IPushTokenSource() = default;
    virtual std::string PushToken() const = 0; // empty until one arrives
    virtual Event<const std::string&>& TokenReceivedEvent() = 0;
};

}
