#include "backend/backend_request.h"

#include "backend/backend_manager.h"
#include "engine/log.h"

namespace tidewake {

std::shared_ptr<BackendRequest> BackendRequest::DoRequest(Weak<BackendManager> backend, Order order, Done onDone) {
    auto request = std::make_shared<BackendRequest>();
    request->_order = std::move(order);
    BackendManager* manager = backend.Live();
    if (manager && manager->CanRunTasks()) {
        manager->Start(manager->DoRequestCR(request, std::move(onDone)));
    } else {
        LogWarning("Backend error : Tried to send a request with an invalid context!");
        request->_statusCode = -1;
        request->_isError = true;
        request->_error = "Invalid Context";
    }
    return request;
}

bool BackendRequest::StatusCodeExpected() const {
    return std::find(_order.Expected.begin(), _order.Expected.end(), _statusCode) != _order.Expected.end();
}

bool BackendRequest::IsError() const {
    if (_isRejected) return true;
    return !StatusCodeExpected() && (_isError || _isDone);
}

const std::string& BackendRequest::GetResponse() const {
    static const std::string NONE;
    return _response.Body ? *_response.Body : NONE;
}

std::string BackendRequest::GetResponseHeader(std::string_view key) const {
    const std::string* value = _response.Header(key);
    return value ? *value : "";
}

std::string BackendRequest::GetErrorMessage() const {
    std::string status = std::to_string(_statusCode);
    return _error.empty() ? "Unexpected status code: " + status : _error + " (" + status + ")";
}

void BackendRequest::RejectResponse(std::string why) {
    _isRejected = true;
    _error = std::move(why);
}

}
