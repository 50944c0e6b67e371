// Sends requests to one backend, counts those in flight, and notices when the backend can't be reached.
#pragma once

#include "backend/backend_events.h"
#include "backend/backend_request.h"
#include "engine/component.h"

namespace tidewake {

class BackendManager : public Component {
public:
    BackendManager& Setup(std::string backendServerAddress); // a host without scheme, port or path

    // Returns the URL of a service. "localhost" and IP addresses that begin with "192", "172.16" to "172.31", "127" or
    // "10" are local and use plain HTTP on port 8080, or on Setting::PORT. All others use HTTPS.
    static std::string BaseURL(std::string_view address, std::string_view service);
    static bool IsLocalDevServer(std::string_view address);

    const std::string& BackendServerAddress() const { return _backendServerAddress; }
    BackendEvents& Events() { return _events; }
    OnlineStatus Status() const { return _status; }
    int GetLiveRequestCount(RequestPriority priority) const { return _liveRequests[size_t(priority)]; }

private:
    friend BackendRequest;

    Task DoRequestCR(std::shared_ptr<BackendRequest> request, BackendRequest::Done onDone);
    void HandleBackendStatus(int64_t statusCode);

    std::string _backendServerAddress;
    BackendEvents _events;
    OnlineStatus _status = OnlineStatus::Unknown;
    std::array<int, 2> _liveRequests{}; // by priority
};

}
