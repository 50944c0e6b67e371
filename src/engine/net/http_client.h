// HTTP requests, one per object. They run in the background: call IsDone once per frame.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct HttpResponse {
    int Status = 0;            // 0 if there was no response
    bool NetworkError = false; // if true, ErrorText says why
    std::string ErrorText;
    std::optional<std::string> Body; // absent if the response can't have a body, or after an error
    std::vector<std::pair<std::string, std::string>> Headers;

    const std::string* Header(std::string_view name) const; // ignores case; null if there is no such header
};

// Sends only the headers that were added, and those that HTTP itself needs. To cancel a request, destroy it.
class HttpRequest {
public:
    HttpRequest(std::string method, std::string url); // http or https; certificates are checked
    ~HttpRequest();
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    void AddHeader(std::string name, std::string value);
    void SetBody(std::string body);
    void Send();

    bool IsDone() const;
    // Call every frame: true once the request has taken longer than this many seconds. A pause of the game, as when a
    // phone shows another app, counts for half a second at most.
    bool IsLate(double patience);
    const HttpResponse& Response() const; // call it only after IsDone

private:
    struct Exchange;
    std::shared_ptr<Exchange> _exchange;
    // The seconds of waiting that IsLate has counted so far, and the time of the last call of Send or IsLate.
    double _waited = 0, _askedAt = 0;
};

}
