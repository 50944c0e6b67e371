// One request to the backend and its result. It is sent only once: the caller decides what to do after a failure.
#pragma once

#include "backend/session.h"
#include "engine/net/http_client.h"
#include "engine/tracked.h"

namespace tidewake {

class BackendManager;

// While a blocking request is in flight, a wait screen covers the game.
enum class RequestPriority : int32_t { Background, Blocking };

class BackendRequest {
public:
    static constexpr float TIMEOUT_DELAY = 5; // seconds of real time, for the whole exchange

    struct Order {
        std::string Method = "GET";
        std::string Url; // empty if an id in it is invalid: then nothing is sent, and the status is 404
        HttpHeaders Headers;
        std::string Body;                  // for POST and PUT
        std::vector<int> Expected = {200}; // the status codes that count as success
        RequestPriority Priority = RequestPriority::Background;
    };
    using Done = std::function<void(BackendRequest&)>;

    // Calls onDone in a later frame, unless the manager is destroyed before the reply arrives.
    static std::shared_ptr<BackendRequest> DoRequest(Weak<BackendManager> backend, Order order, Done onDone);

    std::string ToString() const { return _order.Method + " " + _order.Url; }
    bool IsDone() const { return _isDone; }
    bool IsError() const; // false while in flight
    bool StatusCodeExpected() const;
    float GetLatency() const { return float(_responseTime - _requestTime); } // seconds
    int64_t GetStatusCode() const { return _statusCode; } // 0: no reply; -1: timed out, or no manager to send it
    bool IsOfflineStatusCode() const { return _statusCode <= 0; }
    const std::string& GetResponse() const; // the body
    std::string GetResponseHeader(std::string_view key) const;
    std::string GetErrorMessage() const;

    void RejectResponse(std::string why); // turns a reply with an expected status but an unreadable body into an error

private:
    friend BackendManager;

    Order _order;
    HttpResponse _response;
    double _requestTime = 0, _responseTime = 0;
    int64_t _statusCode = 0;
    std::string _error;
    bool _isDone = false;
    bool _isError = false; // true if no valid HTTP reply arrived
    bool _isRejected = false;
};

}
