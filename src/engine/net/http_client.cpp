#include "engine/net/http_client.h"

#include "engine/clock.h"
#include "engine/net/client_stream.h"

#include <atomic>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;

namespace {

constexpr uint64_t LARGEST_BODY = 8 << 20;

bool SameWord(std::string_view a, std::string_view b) {
    return beast::iequals({a.data(), a.size()}, {b.data(), b.size()});
}

}

const std::string* HttpResponse::Header(std::string_view name) const {
    for (auto& [key, value] : Headers)
        if (SameWord(key, name)) return &value;
    return nullptr;
}

// A request and its response. It exists as long as the HttpRequest or the network thread needs it.
struct HttpRequest::Exchange : std::enable_shared_from_this<Exchange> {
    std::string Address;
    http::request<http::string_body> Request;
    HttpResponse Response;
    std::atomic<bool> Done = false, Aborted = false;

    ClientStream Stream;
    beast::flat_buffer Buffer{1 << 17}; // limited, as a hostile server could send an endless chunk header
    http::response_parser<http::string_body> Parser;

    void Fail(const std::string& why) {
        Response = {};
        Response.NetworkError = true;
        Response.ErrorText = why;
        Done = true;
    }

    // Returns a handler that calls the next step, or Fail if there was an error.
    auto Then(void (Exchange::*next)()) {
        return [self = shared_from_this(), next](error_code error, auto&&...) {
            if (self->Aborted) return;
            if (error)
                self->Fail(error.message());
            else
                (self.get()->*next)();
        };
    }

    void Start() {
        auto url = Url::Parse(Address);
        if (!url || url->Scheme.starts_with("ws")) return Fail("No address: " + Address);
        Request.target(url->Target);
        Request.set(http::field::host,
                    url->Port == "80" || url->Port == "443" ? url->Host : url->Host + ":" + url->Port);
        Request.set(http::field::connection, "close");
        if (!Request.body().empty() || Request.method() != http::verb::get) Request.prepare_payload();
        Stream.Connect(*url, Then(&Exchange::Write));
    }

    void Write() { http::async_write(Stream, Request, Then(&Exchange::Read)); }

    void Read() {
        Parser.body_limit(LARGEST_BODY);
        if (Request.method() == http::verb::head) Parser.skip(true);
        http::async_read(Stream, Buffer, Parser, Then(&Exchange::Finish));
    }

    void Finish() {
        auto& message = Parser.get();
        Response.Status = message.result_int();
        for (auto& field : message)
            Response.Headers.emplace_back(std::string(field.name_string()), std::string(field.value()));
        bool hasBody = Response.Status != 204 && Response.Status != 304 && Request.method() != http::verb::head;
        if (hasBody) Response.Body = std::move(message.body());
        Done = true;
        Stream.Close();
    }
};

HttpRequest::HttpRequest(std::string method, std::string url) : _exchange(std::make_shared<Exchange>()) {
    _exchange->Address = std::move(url);
    _exchange->Request.method_string(method);
    _exchange->Request.version(11);
}

HttpRequest::~HttpRequest() {
    if (_exchange->Done) return;
    _exchange->Aborted = true;
    asio::post(NetworkThread::Context(), [exchange = _exchange] { exchange->Stream.Close(); });
}

void HttpRequest::AddHeader(std::string name, std::string value) { _exchange->Request.insert(name, value); }
void HttpRequest::SetBody(std::string body) { _exchange->Request.body() = std::move(body); }
void HttpRequest::Send() {
    _askedAt = Clock::Seconds();
    asio::post(NetworkThread::Context(), [exchange = _exchange] { exchange->Start(); });
}
bool HttpRequest::IsDone() const { return _exchange->Done; }
bool HttpRequest::IsLate(double patience) {
    constexpr double LONGEST_FRAME = 0.5; // maximum number of seconds that one frame adds to _waited
    double now = Clock::Seconds();
    _waited += std::min(now - std::exchange(_askedAt, now), LONGEST_FRAME);
    return !IsDone() && _waited > patience;
}
const HttpResponse& HttpRequest::Response() const { return _exchange->Response; }

}
