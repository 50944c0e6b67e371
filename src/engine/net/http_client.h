// One HTTP request at a time an object. It runs in the background; ask once a frame whether it is done.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct HttpResponse {
    int Status = 0;            // 0: no answer came
    bool NetworkError = false; // then ErrorText says why
    std::string ErrorText;
    std::optional<std::string> Body; // absent is not empty
    std::vector<std::pair<std::string, std::string>> Headers;

    const std::string* Header(std::string_view name) const; // case plays no part
};

// Sends exactly the headers it is given, besides those that HTTP itself needs. Whoever has waited long enough destroys
// the request, which ends it.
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
    // Ask each frame: whether it has taken longer than so many seconds. While the game stands still, as on a phone that
    // shows something else, nobody reads the answer: such a pause is not the other side's silence.
    bool IsLate(double patience);
    const HttpResponse& Response() const; // once it is done

private:
    struct Exchange;
    std::shared_ptr<Exchange> _exchange;
    double _waited = 0, _askedAt = 0; // seconds; the second on the clock
};

}
