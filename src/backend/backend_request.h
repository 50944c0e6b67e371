// One exchange with the backend and what came of it. It is sent once: whoever asked decides what a failure means.
#pragma once

#include "backend/session.h"
#include "engine/net/http_client.h"
#include "engine/tracked.h"

namespace tidewake {

class BackendManager;

// While a blocking request is in flight, the screen is covered.
enum class RequestPriority : int32_t { Background, Blocking };

class BackendRequest {
public:
    static constexpr float TIMEOUT_DELAY = 5; // seconds of real time, for the whole exchange

    struct Order {
        std::string Method = "GET";
        std::string Url; // none when an id in it cannot exist: then nobody is asked, and the answer is 404
        HttpHeaders Headers;
        std::string Body;                  // of POST and PUT
        std::vector<int> Expected = {200}; // the status codes that count as success
        RequestPriority Priority = RequestPriority::Background;
    };
    using Done = std::function<void(BackendRequest&)>;

    // Done is called in a later frame; never when the manager is gone or goes before the answer.
    static std::shared_ptr<BackendRequest> DoRequest(Weak<BackendManager> backend, Order order, Done onDone);

    std::string ToString() const { return _order.Method + " " + _order.Url; }
    bool IsDone() const { return _isDone; }
    bool IsError() const; // false while in flight
    bool StatusCodeExpected() const;
    float GetLatency() const { return float(_responseTime - _requestTime); } // seconds
    int64_t GetStatusCode() const { return _statusCode; } // 0: no answer came; -1: timed out, or never sent
    bool IsOfflineStatusCode() const { return _statusCode <= 0; }
    const std::string& GetResponse() const; // the body
    std::string GetResponseHeader(std::string_view key) const;
    std::string GetErrorMessage() const;

    void RejectResponse(std::string why); // an expected status, but a body that nobody can read: an error after all

private:
    friend BackendManager;

    Order _order;
    HttpResponse _response;
    double _requestTime = 0, _responseTime = 0;
    int64_t _statusCode = 0;
    std::string _error;
    bool _isDone = false;
    bool _isError = false; // a failure below HTTP
    bool _isRejected = false;
};

}
