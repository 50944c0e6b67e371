#include "engine/net/server_loop.h"

#include "engine/log.h"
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

struct ServerLoop::Inside {
    asio::io_context Context{1};
    asio::thread_pool Worker{1};
    std::vector<std::shared_ptr<tcp::acceptor>> Acceptors;
    std::shared_ptr<bool> Alive = std::make_shared<bool>(true);

    bool Listen(const std::string& address, int port, std::function<void(tcp::socket)> accepted) {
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

    void Accept(std::shared_ptr<tcp::acceptor> acceptor, std::function<void(tcp::socket)> accepted) {
        acceptor->async_accept([this, acceptor, accepted](error_code error, tcp::socket socket) {
            if (!acceptor->is_open()) return;
            if (!error) {
                error_code ignored;
                socket.set_option(tcp::no_delay(true), ignored);
                accepted(std::move(socket));
            }
            Accept(acceptor, accepted);
        });
    }
};

namespace {

// Reads requests of one connection and answers them in turn.
struct HttpSession : std::enable_shared_from_this<HttpSession> {
    HttpSession(tcp::socket socket, asio::thread_pool& worker, std::function<ServerAnswer(const ServerRequest&)> answer)
        : Stream(std::move(socket))
        , Worker(worker)
        , Answer(std::move(answer)) {}

    void Read() {
        Parser.emplace();
        Parser->body_limit(ServerLoop::LARGEST_BODY);
        Stream.expires_after(std::chrono::seconds(30));
        http::async_read(Stream, Buffer, *Parser, [self = shared_from_this()](error_code error, size_t) {
            if (!error) self->Ask();
        });
    }

    void Ask() {
        auto& message = Parser->get();
        error_code ignored;
        ServerRequest request{std::string(message.method_string()), std::string(message.target()),
                              std::move(message.body()), std::string(message[http::field::authorization]),
                              Stream.socket().local_endpoint(ignored).address().to_string()};
        Write(Answer(request));
    }

    void Write(ServerAnswer answer) {
        if (answer.Work)
            return asio::post(Worker, [self = shared_from_this(), answer]() mutable {
                answer.Work();
                auto home = self->Stream.get_executor();
                asio::post(home, [self = std::move(self), answer] { self->Write(answer.Then()); });
            });
        auto& message = Parser->get();
        Response = {http::status(answer.Status), message.version()};
        Response.set(http::field::content_type, answer.ContentType);
        Response.keep_alive(message.keep_alive());
        Response.body() = std::move(answer.Body);
        Response.prepare_payload();
        http::async_write(Stream, Response, [self = shared_from_this()](error_code error, size_t) {
            if (error) return;
            if (self->Response.keep_alive()) return self->Read();
            error_code ignored;
            self->Stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
        });
    }

    beast::tcp_stream Stream;
    asio::thread_pool& Worker;
    std::function<ServerAnswer(const ServerRequest&)> Answer;
    beast::flat_buffer Buffer;
    std::optional<http::request_parser<http::string_body>> Parser;
    http::response<http::string_body> Response;
};

class SocketSession : public ServerSocket, public std::enable_shared_from_this<SocketSession> {
public:
    explicit SocketSession(tcp::socket socket) : _stream(std::move(socket)) {}

    void Start(std::function<void(std::shared_ptr<ServerSocket>)> connected) {
        _stream.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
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

private:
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
            self->Read();
        });
    }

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
    beast::flat_buffer _buffer;
    std::deque<std::vector<uint8_t>> _frames;
    size_t _waiting = 0;
    bool _closing = false;
    websocket::close_reason _reason;
};

}

ServerLoop::ServerLoop() : _inside(std::make_unique<Inside>()) {}

ServerLoop::~ServerLoop() {
    for (auto& acceptor : _inside->Acceptors) acceptor->close();
}

bool ServerLoop::ListenHttp(const std::string& address, int port,
                            std::function<ServerAnswer(const ServerRequest&)> answer) {
    return _inside->Listen(address, port, [this, answer](tcp::socket socket) {
        std::make_shared<HttpSession>(std::move(socket), _inside->Worker, answer)->Read();
    });
}

bool ServerLoop::ListenWebSocket(const std::string& address, int port,
                                 std::function<void(std::shared_ptr<ServerSocket>)> connected) {
    return _inside->Listen(address, port, [connected](tcp::socket socket) {
        std::make_shared<SocketSession>(std::move(socket))->Start(connected);
    });
}

void ServerLoop::After(double seconds, std::function<void()> action) {
    auto timer = std::make_shared<GameTimer>(_inside->Context, GameClock::Length(seconds));
    timer->async_wait([timer, action](error_code error) {
        if (!error) action();
    });
}

// One bad request must not end the server.
template<class Action> static bool Shielded(Action action) {
    try {
        return action() > 0;
    } catch (const std::exception& error) {
        LogError(std::string("A handler failed: ") + error.what());
        return true;
    }
}

void ServerLoop::Run() {
    auto work = asio::make_work_guard(_inside->Context);
    while (!_inside->Context.stopped()) Shielded([this] { return _inside->Context.run(); });
}

bool ServerLoop::RunReady() {
    return Shielded([this] { return _inside->Context.poll(); });
}

void ServerLoop::Stop() { _inside->Context.stop(); }

}
