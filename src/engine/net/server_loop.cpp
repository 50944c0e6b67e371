#include "engine/net/server_loop.h"

#include "engine/log.h"
#include "engine/net/callers.h"
#include "engine/net/game_timer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

// Of a new connection, which keeps its place as long as it lives
using Accepted = std::function<void(tcp::socket, std::shared_ptr<void> place)>;

struct ServerLoop::Inside {
    explicit Inside(int mostOfAddress) : Callers(mostOfAddress) {}

    class Callers Callers;
    asio::io_context Context{1};
    asio::thread_pool Worker{1};
    std::deque<std::function<void()>> Waiting; // answers whose turn comes
    std::vector<std::shared_ptr<tcp::acceptor>> Acceptors;

    bool Listen(const std::string& address, int port, Accepted accepted) {
        auto acceptor = std::make_shared<tcp::acceptor>(Context);
        error_code error;
        tcp::endpoint endpoint(asio::ip::make_address(address, error), uint16_t(port));
        if (!error) acceptor->open(endpoint.protocol(), error);
        if (!error) acceptor->set_option(tcp::acceptor::reuse_address(true), error);
        if (!error) acceptor->bind(endpoint, error);
        if (!error) acceptor->listen(asio::socket_base::max_listen_connections, error);
        if (error) {
            LogError("Cannot listen on " + address + ":" + std::to_string(port) + ": " + error.message());
            return false;
        }
        Acceptors.push_back(acceptor);
        Accept(acceptor, std::move(accepted));
        return true;
    }

    void Accept(std::shared_ptr<tcp::acceptor> acceptor, Accepted accepted) {
        acceptor->async_accept([this, acceptor, accepted](error_code error, tcp::socket socket) {
            if (!acceptor->is_open()) return;
            if (error) { // as long as there are no more files to open, the next try would fail at once, too
                LogWarning("A caller is not let in: " + error.message());
                return After(1, [=, this] { Accept(acceptor, accepted); });
            }
            error_code ignored;
            socket.set_option(tcp::no_delay(true), ignored);
            if (auto place = Callers.Admit(socket.remote_endpoint(ignored).address().to_string()))
                accepted(std::move(socket), std::move(place));
            Accept(acceptor, accepted);
        });
    }

    // All that has come in, and then one of the answers that wait; false when there was neither.
    bool Work() {
        bool any = Context.poll() > 0;
        if (Waiting.empty()) return any;
        auto answer = std::move(Waiting.front());
        Waiting.pop_front();
        answer();
        return true;
    }

    void After(double seconds, std::function<void()> action) {
        auto timer = std::make_shared<GameTimer>(Context, GameClock::Length(seconds));
        timer->async_wait([timer, action](error_code error) {
            if (!error) action();
        });
    }
};

namespace {

constexpr std::chrono::seconds PATIENCE{10}; // with whoever does not go on; the game itself gives up after five

// Reads on when the caller's pace allows it; false when it never will.
template<class Session> bool ReadOn(Session& session, Pace& pace, double seconds) {
    auto pause = pace.Spend(seconds);
    if (!pause) {
        LogWarning("A caller that says too much is sent away");
    } else if (*pause > 0) {
        auto timer = std::make_shared<GameTimer>(session.Executor(), GameClock::Length(*pause));
        timer->async_wait([timer, self = session.shared_from_this()](error_code) { self->Read(); });
    } else {
        session.Read();
    }
    return pause.has_value();
}

// What the connections of one port share
struct HttpService {
    std::function<ServerAnswer(const ServerRequest&)> Answer;
    std::function<bool(const ServerRequest&)> IsLargeAllowed;
    asio::thread_pool& Worker;
    std::deque<std::function<void()>>& Waiting;
    int LargeBodies = 0; // that are being read
};

// Reads requests of one connection and answers them in turn.
struct HttpSession : std::enable_shared_from_this<HttpSession> {
    HttpSession(tcp::socket socket, std::shared_ptr<void> place, std::shared_ptr<HttpService> service)
        : Stream(std::move(socket))
        , Place(std::move(place))
        , Service(std::move(service)) {}
    ~HttpSession() { EndLarge(); }

    auto Executor() { return Stream.get_executor(); }

    void Read() {
        Parser.emplace();
        Parser->body_limit(ServerLoop::LARGEST_BODY);
        Stream.expires_after(PATIENCE);
        http::async_read_header(Stream, Buffer, *Parser, [self = shared_from_this()](error_code error, size_t) {
            if (!error) self->ReadBody();
        });
    }

    void ReadBody() {
        constexpr int MOST_LARGE = 8;
        auto& header = Parser->get();
        error_code ignored;
        Request = {std::string(header.method_string()), std::string(header.target()), "",
                   std::string(header[http::field::authorization]),
                   Stream.socket().local_endpoint(ignored).address().to_string()};
        // Of unknown length is as good as large.
        if (Parser->chunked() || Parser->content_length().value_or(0) > ServerLoop::SMALL_BODY) {
            bool isAllowed = Service->IsLargeAllowed(Request);
            if (!isAllowed || Service->LargeBodies >= MOST_LARGE) {
                header.keep_alive(false); // the body is still under way
                return Write({isAllowed ? 503 : 413});
            }
            IsLarge = true;
            ++Service->LargeBodies;
        }
        Stream.expires_after(PATIENCE);
        http::async_read(Stream, Buffer, *Parser, [self = shared_from_this()](error_code error, size_t) {
            self->EndLarge();
            if (error) return;
            self->Request.Body = std::move(self->Parser->get().body());
            self->Write(self->Service->Answer(self->Request));
        });
    }

    void EndLarge() {
        if (std::exchange(IsLarge, false)) --Service->LargeBodies;
    }

    void Write(ServerAnswer answer) {
        if (answer.Work)
            return asio::post(Service->Worker, [self = shared_from_this(), answer]() mutable {
                answer.Work();
                auto home = self->Stream.get_executor();
                asio::post(home, [self = std::move(self), answer] { self->Write(answer.Then()); });
            });
        if (answer.Then)
            return Service->Waiting.push_back([self = shared_from_this(), answer] { self->Write(answer.Then()); });
        auto& message = Parser->get();
        Response = {http::status(answer.Status), message.version()};
        Response.set(http::field::content_type, answer.ContentType);
        Response.keep_alive(message.keep_alive());
        Response.body() = std::move(answer.Body);
        Response.prepare_payload();
        http::async_write(Stream, Response, [self = shared_from_this()](error_code error, size_t) {
            constexpr double REQUEST = 1 / 10.0; // seconds of the caller's budget
            if (error || (self->Response.keep_alive() && ReadOn(*self, self->Pace, REQUEST))) return;
            error_code ignored;
            self->Stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
        });
    }

    beast::tcp_stream Stream;
    std::shared_ptr<void> Place;
    std::shared_ptr<HttpService> Service;
    class Pace Pace;
    beast::flat_buffer Buffer;
    std::optional<http::request_parser<http::string_body>> Parser;
    ServerRequest Request;
    bool IsLarge = false; // its body
    http::response<http::string_body> Response;
};

class SocketSession : public ServerSocket, public std::enable_shared_from_this<SocketSession> {
public:
    SocketSession(tcp::socket socket, std::shared_ptr<void> place)
        : _stream(std::move(socket))
        , _place(std::move(place)) {}

    void Start(std::function<void(std::shared_ptr<ServerSocket>)> connected) {
        auto timeout = websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.handshake_timeout = PATIENCE;
        _stream.set_option(timeout);
        _stream.read_message_max(ServerLoop::LARGEST_FRAME);
        _stream.async_accept([self = shared_from_this(), connected](error_code error) {
            if (error) return;
            connected(self);
            self->Read();
        });
    }

    void SendBinary(std::vector<uint8_t> frame) override {
        if (_closing) return;
        _waiting += frame.size();
        _frames.push_back(std::move(frame));
        if (_frames.size() == 1) Write();
    }

    void Close(uint16_t code, std::string reason) override {
        if (std::exchange(_closing, true)) return;
        OnEnd = nullptr;
        _reason = {websocket::close_code(code), reason};
        if (_frames.empty()) CloseNow();
    }

    size_t Waiting() const override { return _waiting; }

    auto Executor() { return _stream.get_executor(); }

    void Read() {
        _stream.async_read(_buffer, [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End();
            auto data = self->_buffer.cdata();
            std::vector<uint8_t> frame(static_cast<const uint8_t*>(data.data()),
                                       static_cast<const uint8_t*>(data.data()) + data.size());
            self->_buffer.clear();
            if (!self->_closing) {
                if (self->_stream.got_text() && self->OnText)
                    self->OnText({reinterpret_cast<char*>(frame.data()), frame.size()});
                else if (self->_stream.got_binary() && self->OnBinary)
                    self->OnBinary(frame);
            }
            // Seconds of the caller's budget. A player at sea, with ten frames of 100 bytes, takes a third of it.
            constexpr double FRAME = 1 / 100.0, BYTE = 1 / 5000.0;
            if (ReadOn(*self, self->_pace, FRAME + BYTE * double(frame.size()))) return;
            self->End();
            beast::get_lowest_layer(self->_stream).close();
        });
    }

private:
    void Write() {
        _stream.binary(true);
        _stream.async_write(asio::buffer(_frames.front()), [self = shared_from_this()](error_code error, size_t) {
            self->_waiting -= self->_frames.front().size();
            self->_frames.pop_front();
            if (error) return;
            if (!self->_frames.empty())
                self->Write();
            else if (self->_closing)
                self->CloseNow();
        });
    }

    void CloseNow() {
        _stream.async_close(_reason, [self = shared_from_this()](error_code) {});
    }

    void End() {
        if (auto end = std::exchange(OnEnd, nullptr)) end();
        _closing = true;
        OnText = nullptr; // they may hold this socket
        OnBinary = nullptr;
    }

    websocket::stream<beast::tcp_stream, false> _stream;
    std::shared_ptr<void> _place;
    Pace _pace;
    beast::flat_buffer _buffer;
    std::deque<std::vector<uint8_t>> _frames;
    size_t _waiting = 0;
    bool _closing = false;
    websocket::close_reason _reason;
};

}

ServerLoop::ServerLoop(int mostOfAddress) : _inside(std::make_unique<Inside>(mostOfAddress)) {}

ServerLoop::~ServerLoop() {
    for (auto& acceptor : _inside->Acceptors) acceptor->close();
}

bool ServerLoop::ListenHttp(const std::string& address, int port,
                            std::function<ServerAnswer(const ServerRequest&)> answer,
                            std::function<bool(const ServerRequest&)> isLargeAllowed) {
    auto service =
        std::make_shared<HttpService>(std::move(answer), std::move(isLargeAllowed), _inside->Worker, _inside->Waiting);
    return _inside->Listen(address, port, [service](tcp::socket socket, std::shared_ptr<void> place) {
        std::make_shared<HttpSession>(std::move(socket), std::move(place), service)->Read();
    });
}

bool ServerLoop::ListenWebSocket(const std::string& address, int port,
                                 std::function<void(std::shared_ptr<ServerSocket>)> connected) {
    return _inside->Listen(address, port, [connected](tcp::socket socket, std::shared_ptr<void> place) {
        std::make_shared<SocketSession>(std::move(socket), std::move(place))->Start(connected);
    });
}

void ServerLoop::After(double seconds, std::function<void()> action) { _inside->After(seconds, std::move(action)); }

// One bad request must not end the server.
template<class Action> static bool Shielded(Action action) {
    try {
        return action();
    } catch (const std::exception& error) {
        LogError(std::string("A handler failed: ") + error.what());
        return true;
    }
}

void ServerLoop::Run() {
    auto work = asio::make_work_guard(_inside->Context);
    while (!_inside->Context.stopped())
        Shielded([this] { return _inside->Work() || _inside->Context.run_one(); }); // the latter waits
}

bool ServerLoop::RunReady() {
    return Shielded([this] { return _inside->Work(); });
}

void ServerLoop::Stop() { _inside->Context.stop(); }

}
