#include "backend/backend_manager.h"

#include "common/game_version.h"
#include "engine/clock.h"
#include "engine/setting.h"

namespace tidewake {

BackendManager& BackendManager::Setup(std::string backendServerAddress) {
    _backendServerAddress = std::move(backendServerAddress);
    return *this;
}

bool BackendManager::IsLocalDevServer(std::string_view address) {
    if (address == "localhost") return true;
    // A name such as "100fish.example" may belong to any server on the internet, so it always needs encryption.
    bool isName = address.find_first_not_of("0123456789.") != address.npos;
    if (isName) return false;
    if (address.starts_with("172.")) { // only 172.16 to 172.31 is private; phones' hotspots use it
        int second = std::atoi(std::string(address.substr(4)).c_str());
        return second >= 16 && second <= 31;
    }
    return address.starts_with("192") || address.starts_with("127") || address.starts_with("10");
}

std::string BackendManager::BaseURL(std::string_view address, std::string_view service) {
    std::string host(address), path = "/" + std::string(service);
    if (IsLocalDevServer(address)) {
        const char* port = std::getenv(Setting::PORT);
        return "http://" + host + ":" + (port ? port : "8080") + path;
    }
    std::string version = GameVersion::GetGameVersion(); // the backend has a separate deployment for each version
    std::replace(version.begin(), version.end(), '.', 'x');
    return "https://" + version + "-dot-" + host + path;
}

Task BackendManager::DoRequestCR(std::shared_ptr<BackendRequest> request, BackendRequest::Done onDone) {
    const BackendRequest::Order& order = request->_order;
    int& live = _liveRequests[size_t(order.Priority)];
    ++live;
    request->_requestTime = Clock::Seconds();
    if (order.Url.empty()) {
        co_await NextFrame();
        request->_statusCode = 404;
    } else {
        HttpRequest http(order.Method, order.Url);
        for (auto& [name, value] : order.Headers) http.AddHeader(name, value);
        if (!order.Body.empty() && order.Method != "GET" && order.Method != "DELETE") http.SetBody(order.Body);
        http.Send();
        co_await NextFrame();
        co_await Until{[&] { return http.IsDone() || http.IsLate(BackendRequest::TIMEOUT_DELAY); }};
        if (http.IsDone()) {
            request->_response = http.Response();
            request->_statusCode = request->_response.Status;
            request->_isError = request->_response.NetworkError;
            request->_error = request->_response.ErrorText;
        } else {
            request->_statusCode = -1;
            request->_isError = true;
            request->_error = "Request Timeout";
        }
    }
    request->_responseTime = Clock::Seconds();
    request->_isDone = true;
    --live;
    if (!order.Url.empty()) HandleBackendStatus(request->_statusCode);
    if (onDone) onDone(*request);
}

void BackendManager::HandleBackendStatus(int64_t statusCode) {
    OnlineStatus status = statusCode > 0 ? OnlineStatus::Online : OnlineStatus::Offline;
    if (std::exchange(_status, status) != status) _events.BackendStatusChangedEvent.Raise(status);
}

}
