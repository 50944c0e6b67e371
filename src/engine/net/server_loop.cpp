#include "engine/net/server_loop.h"

#include "engine/log.h"
#include "engine/net/callers.h"
#include "engine/net/game_timer.h"

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <set>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

// Of a new connection, which keeps its place as long as it lives
using Accepted = std::function<void(tcp::socket, std::shared_ptr<Pace> place)>;

// Of a caller. With IPv6, anybody may have all addresses that begin with the same six bytes.
static std::string NameOf(const asio::ip::address& address) {
    if (!address.is_v6() || address.to_v6().is_v4_mapped() || address.is_loopback()) return address.to_string();
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 6, bytes.end(), 0);
    return asio::ip::address_v6(bytes).to_string();
}

using Turns = std::multimap<double, std::function<void()>>; // answers that wait
using Crowd = std::deque<std::function<void()>>;            // frames that do, as they came

struct ServerLoop::Inside {
    class Callers Callers;
    asio::io_context Context{1};
    asio::thread_pool Worker{1}, Aside{1};
    Turns Waiting;
    Crowd Frames;
    unsigned Heard = 0; // while answers waited
    std::vector<std::shared_ptr<tcp::acceptor>> Acceptors;
    std::atomic<bool> Ends = false;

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
            if (auto place = Callers.Admit(NameOf(socket.remote_endpoint(ignored).address())))
                accepted(std::move(socket), std::move(place));
            Accept(acceptor, accepted);
        });
    }

    // What has come in, and then a frame of a crowd or one of the answers that wait; false when there was neither. A
    // flood has no end, so their turn comes at the latest after a hundred. Nor has a crowd: the next answer comes after
    // fifty of its frames.
    bool Work() {
        int done = 0;
        while (done < 100 && Context.poll_one()) ++done;
        if (!Frames.empty() && (Waiting.empty() || ++Heard % 50)) {
            auto hear = std::move(Frames.front());
            Frames.pop_front();
            hear();
            return true;
        }
        if (Waiting.empty()) return done > 0;
        Waiting.extract(Waiting.begin()).mapped()();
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

// The session lives on until then.
template<class Session, class Action> void After(Session& session, double pause, Action action) {
    auto timer = std::make_shared<GameTimer>(session.Executor(), GameClock::Length(pause));
    timer->async_wait([timer, self = session.shared_from_this(), action](error_code error) {
        if (!error) action(*self);
    });
}

// Behind a proxy of this machine, whom it speaks for. Its own word comes last: anybody can write those before.
std::string CallerOf(const tcp::socket& socket, const http::fields& header) {
    error_code error;
    auto address = socket.remote_endpoint(error).address();
    auto [first, last] = header.equal_range("X-Forwarded-For");
    if (first != last && address.is_loopback()) {
        std::string names(std::prev(last)->value());
        auto named = asio::ip::make_address(names.substr(names.find_last_of(", ") + 1), error);
        if (!error) address = named;
    }
    return NameOf(address);
}

// Who pays for what comes by one connection: its address and, once that is known, its account. An address alone would
// be one budget for a whole school; accounts alone are made by the thousand.
class Payers {
public:
    Payers(Callers& callers, std::shared_ptr<Pace> address) : _callers(callers), _address(std::move(address)) {}

    // False when he gets no place.
    bool SetCaller(const std::string& name) {
        return std::exchange(_name, name) == name || (_address = _callers.Admit(name));
    }
    void SetAccount(const std::string& uid) { _account = uid.empty() ? nullptr : _callers.Account(uid); }

    // How long they have to wait until both can pay; none when they have gone too far
    std::optional<double> Spend(double seconds) {
        auto pause = _address->Spend(seconds), own = _account ? _account->Spend(seconds) : 0;
        return pause && own ? std::max(pause, own) : std::nullopt;
    }
    // Goes on as soon as they can pay; false when they have gone too far.
    template<class Session> bool Pay(Session& session, double seconds, void (Session::*next)()) {
        auto pause = Spend(seconds);
        if (!pause) return false;
        if (*pause > 0)
            After(session, *pause, [next](Session& self) { (self.*next)(); });
        else
            (session.*next)();
        return true;
    }
    double Rest() const { return Payer().Rest(); }
    template<class Action> void Work(Action action) { // for him
        double before = Clock::WorkSeconds();
        action();
        double worked = Clock::WorkSeconds() - before;
        Payer().Work(worked); // by now his account may be known
        _address->Serve(worked);
    }
    // Answers that take long are given in this order. A player who has just asked for a lot waits behind the others;
    // so does a stranger, for a moment.
    double Turn() const { return (_account ? _account->PaidUntil() : Clock::Seconds() + 3) + _address->Behind(); }
    bool IsBehind() const { return _address->Behind() > 0; }

private:
    Pace& Payer() const { return _account ? *_account : *_address; }

    Callers& _callers;
    std::string _name; // of the address, as the last header told
    std::shared_ptr<Pace> _address, _account;
};

// What the connections of one port share
struct HttpService {
    std::function<ServerAnswer(const ServerRequest&)> Answer;
    std::function<std::string(const ServerRequest&)> AccountOf;
    std::function<bool(const ServerRequest&)> IsLargeAllowed;
    class Callers& Callers;
    asio::any_io_executor Worker;
    Turns& Waiting;
    std::set<std::string> LargeFrom; // callers who are sending a large body; nobody holds more than one place
};

// Reads requests of one connection and answers them in turn.
struct HttpSession : std::enable_shared_from_this<HttpSession> {
    HttpSession(tcp::socket socket, std::shared_ptr<Pace> place, std::shared_ptr<HttpService> service)
        : Stream(std::move(socket))
        , Service(std::move(service))
        , Payers(Service->Callers, std::move(place)) {}
    ~HttpSession() { EndLarge(); }

    auto Executor() { return Stream.get_executor(); }

    void Read() {
        Parser.emplace();
        Parser->body_limit(ServerLoop::LARGEST_BODY);
        Stream.expires_after(PATIENCE);
        http::async_read_header(Stream, Buffer, *Parser, [self = shared_from_this()](error_code error, size_t) {
            if (!error) self->Admit();
        });
    }

    void Admit() {
        constexpr double REQUEST = 1 / 10.0, BYTE = 1 / 5000.0; // seconds of the caller's budget; it may ask for many
        auto& header = Parser->get();
        error_code ignored;
        Request = {std::string(header.method_string()),
                   std::string(header.target()),
                   "",
                   std::string(header[http::field::authorization]),
                   Stream.socket().local_endpoint(ignored).address().to_string(),
                   CallerOf(Stream.socket(), header),
                   header.count(http::field::origin) > 0};
        if (!Payers.SetCaller(Request.Caller)) return;
        Payers.SetAccount(Service->AccountOf(Request));
        Payers.Pay(*this, REQUEST + BYTE * double(Request.Target.size()), &HttpSession::ReadBody);
    }

    void ReadBody() {
        constexpr size_t MOST_LARGE = 8;
        auto& header = Parser->get();
        // Of unknown length is as good as large.
        if (Parser->chunked() || Parser->content_length().value_or(0) > ServerLoop::SMALL_BODY) {
            bool isAllowed = Service->IsLargeAllowed(Request);
            if (!isAllowed || Service->LargeFrom.size() >= MOST_LARGE ||
                !Service->LargeFrom.insert(Request.Caller).second) {
                header.keep_alive(false); // the body is still under way
                return Write({isAllowed ? 503 : 413});
            }
            IsLarge = true;
            Buffer.reserve(ServerLoop::SMALL_BODY); // else it comes in thousands of pieces
        }
        Stream.expires_after(PATIENCE);
        http::async_read(Stream, Buffer, *Parser, [self = shared_from_this()](error_code error, size_t) {
            self->EndLarge();
            if (error) return;
            self->Request.Body = std::move(self->Parser->get().body());
            ServerAnswer answer;
            self->Payers.Work([&] { answer = self->Service->Answer(self->Request); });
            self->Write(std::move(answer));
        });
    }

    void EndLarge() {
        if (std::exchange(IsLarge, false)) Service->LargeFrom.erase(Request.Caller);
    }

    void Write(ServerAnswer answer) {
        if (answer.Later)
            return answer.Later([self = shared_from_this()](ServerAnswer later) { self->Write(std::move(later)); });
        if (answer.Work)
            return asio::post(Service->Worker, [self = shared_from_this(), answer]() mutable {
                std::exchange(answer.Work, nullptr)();
                auto home = self->Stream.get_executor();
                // Whole: what the answer holds belongs to the thread at home, and so does its end.
                asio::post(home, [self = std::move(self), answer = std::move(answer)]() mutable {
                    self->Write(std::move(answer));
                });
            });
        if (answer.Then)
            return void(Service->Waiting.emplace(Payers.Turn(), [self = shared_from_this(), answer] {
                if (double pause = self->Payers.Rest(); pause > 0) // then he waits for another turn
                    return After(*self, pause, [answer](HttpSession& session) { session.Write(answer); });
                ServerAnswer last;
                self->Payers.Work([&] { last = answer.Then(); });
                self->Write(std::move(last));
            }));
        auto& message = Parser->get();
        Response = {http::status(answer.Status), message.version()};
        Response.set(http::field::content_type, answer.ContentType);
        Response.keep_alive(message.keep_alive());
        // A proxy would take it for the next caller's answer.
        if (Request.Method != "HEAD") Response.body() = std::move(answer.Body);
        Response.prepare_payload();
        http::async_write(Stream, Response, [self = shared_from_this()](error_code error, size_t) {
            if (error) return;
            if (self->Response.keep_alive()) return self->Read();
            error_code ignored;
            self->Stream.socket().shutdown(tcp::socket::shutdown_send, ignored);
        });
    }

    beast::tcp_stream Stream;
    std::shared_ptr<HttpService> Service;
    class Payers Payers;
    beast::flat_buffer Buffer{2 * ServerLoop::SMALL_BODY}; // the words between the pieces of a body have no end
    std::optional<http::request_parser<http::string_body>> Parser;
    ServerRequest Request;
    bool IsLarge = false; // its body
    http::response<http::string_body> Response;
};

class SocketSession : public ServerSocket, public std::enable_shared_from_this<SocketSession> {
public:
    SocketSession(tcp::socket socket, std::shared_ptr<Pace> place, Callers& callers, Crowd& crowd)
        : _stream(std::move(socket))
        , _payers(callers, std::move(place))
        , _crowd(crowd) {}

    void Start(std::function<void(std::shared_ptr<ServerSocket>)> connected,
               std::function<std::string(std::string_view target)> page) {
        auto timeout = websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.handshake_timeout = PATIENCE;
        _stream.set_option(timeout);
        _stream.read_message_max(ServerLoop::LARGEST_FRAME);
        Lowest().expires_after(PATIENCE);
        http::async_read(Lowest(), _buffer, _hello, [self = shared_from_this(), connected, page](auto error, size_t) {
            if (error || !self->_payers.SetCaller(CallerOf(self->Lowest().socket(), self->_hello))) return;
            if (!websocket::is_upgrade(self->_hello)) return self->Show(page(std::string(self->_hello.target())));
            self->Lowest().expires_never(); // the stream above counts on
            self->_buffer.clear();
            self->_stream.async_accept(self->_hello, [self, connected](error_code error) {
                if (error) return;
                self->_stream.control_callback([&session = *self](websocket::frame_type, auto) { session.HearPing(); });
                connected(self);
                self->Read();
            });
        });
    }

    void SetAccount(const std::string& uid) override { _payers.SetAccount(uid); }

    void SendBinary(std::vector<uint8_t> frame) override {
        if (_closing) return;
        _waiting += frame.size();
        _frames.push_back(std::move(frame));
        if (_waiting > MOST_WAITING)
            Cut("does not read");
        else if (_frames.size() == 1)
            Write();
    }

    void Close(uint16_t code, std::string reason) override {
        if (std::exchange(_closing, true)) return;
        OnEnd = nullptr;
        _reason = {websocket::close_code(code), reason};
        if (_frames.empty()) return CloseNow();
        After(*this, PATIENCE.count(), [](SocketSession& self) { self.Cut("does not read"); });
    }

    auto Executor() { return _stream.get_executor(); }

private:
    beast::tcp_stream& Lowest() { return _stream.next_layer(); }

    void Show(std::string page) {
        auto answer = std::make_shared<http::response<http::string_body>>(http::status::ok, _hello.version(), page);
        answer->set(http::field::content_type, "text/plain; charset=utf-8");
        answer->keep_alive(false);
        answer->prepare_payload();
        http::async_write(Lowest(), *answer, [self = shared_from_this(), answer](error_code, size_t) {});
    }

    // Seconds of the caller's budget. A player at sea, with ten frames of 100 bytes, takes a third of it.
    static constexpr double FRAME = 1 / 100.0, BYTE = 1 / 5000.0;

    void HearPing() { // or a pong; it is answered while a message is awaited, which takes as long as hearing one
        if (!_payers.Spend(FRAME)) Cut("says too much");
    }

    void Read() {
        _stream.async_read(_buffer, [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End();
            if (self->_payers.Pay(*self, FRAME + BYTE * double(self->_buffer.size()), &SocketSession::Hear)) return;
            self->Cut("says too much");
            self->End();
        });
    }

    void Hear() {
        if (double pause = _payers.Rest(); pause > 0)
            return After(*this, pause, [](SocketSession& self) { self.Hear(); });
        if (!_payers.IsBehind()) return HearNow();
        // However far behind: a school at sea, which always is, must not wait for a crowd that has just come.
        _crowd.push_back([self = shared_from_this()] { self->HearNow(); });
    }

    void HearNow() {
        auto data = _buffer.cdata();
        std::vector<uint8_t> frame(static_cast<const uint8_t*>(data.data()),
                                   static_cast<const uint8_t*>(data.data()) + data.size());
        _buffer.clear();
        if (!_closing) {
            _payers.Work([&] {
                if (_stream.got_text() && OnText)
                    OnText({reinterpret_cast<char*>(frame.data()), frame.size()});
                else if (_stream.got_binary() && OnBinary)
                    OnBinary(frame);
            });
        }
        Read();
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

    // At once, with all that waits. The next read fails, and so tells the end.
    void Cut(const std::string& why) {
        if (Lowest().socket().is_open()) LogWarning("A caller that " + why + " is sent away");
        _closing = true;
        if (!_frames.empty()) _frames.resize(1); // which is being written
        Lowest().close();
    }

    void End() {
        if (auto end = std::exchange(OnEnd, nullptr)) end();
        _closing = true;
        OnText = nullptr; // they may hold this socket
        OnBinary = nullptr;
    }

    websocket::stream<beast::tcp_stream, false> _stream;
    Payers _payers;
    Crowd& _crowd;
    http::request<http::empty_body> _hello;
    beast::flat_buffer _buffer{ServerLoop::SMALL_BODY}; // a hello may go on without end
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
                            std::function<ServerAnswer(const ServerRequest&)> answer,
                            std::function<std::string(const ServerRequest&)> accountOf,
                            std::function<bool(const ServerRequest&)> isLargeAllowed) {
    asio::any_io_executor worker = _inside->Worker.get_executor();
    if (Clock::IsHeld()) worker = _inside->Context.get_executor(); // a test's time would run on without it
    auto service = std::make_shared<HttpService>(std::move(answer), std::move(accountOf), std::move(isLargeAllowed),
                                                 _inside->Callers, worker, _inside->Waiting);
    return _inside->Listen(address, port, [service](auto socket, auto place) {
        std::make_shared<HttpSession>(std::move(socket), std::move(place), service)->Read();
    });
}

bool ServerLoop::ListenWebSocket(const std::string& address, int port,
                                 std::function<void(std::shared_ptr<ServerSocket>)> connected,
                                 std::function<std::string(std::string_view target)> page) {
    return _inside->Listen(address, port, [this, connected, page](auto socket, auto place) {
        std::make_shared<SocketSession>(std::move(socket), std::move(place), _inside->Callers, _inside->Frames)
            ->Start(connected, page);
    });
}

void ServerLoop::After(double seconds, std::function<void()> action) { _inside->After(seconds, std::move(action)); }

void ServerLoop::Aside(std::function<void()> work, std::function<void()> then) {
    auto all = [&context = _inside->Context, work, then] {
        work();
        asio::post(context, then);
    };
    if (Clock::IsHeld()) return asio::post(_inside->Context, all); // a test's time would run on without it
    asio::post(_inside->Aside, all);
}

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
    constexpr std::chrono::milliseconds A_MOMENT{20}; // after which it looks whether it is to end
    auto work = asio::make_work_guard(_inside->Context);
    while (!_inside->Ends) Shielded([&] { return _inside->Work() || _inside->Context.run_one_for(A_MOMENT); });
    for (asio::thread_pool* threads : {&_inside->Worker, &_inside->Aside}) { // what they work with may go after this
        threads->stop();
        threads->join();
    }
}

bool ServerLoop::RunReady() {
    return Shielded([this] { return _inside->Work(); });
}

void ServerLoop::Stop() { _inside->Ends = true; } // a lock could be held by the very thread that a signal interrupts

}
