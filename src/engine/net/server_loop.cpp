#include "engine/net/server_loop.h"

#include "engine/log.h"
#include "engine/net/game_timer.h"
#include "engine/net/rate_limiter.h"

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <charconv>
#include <deque>
#include <set>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using boost::system::error_code;

// Receives a new connection, and the place that RateLimiter has given it. The connection must hold the place as long as
// it is open.
using Accepted = std::function<void(tcp::socket, std::shared_ptr<RateBudget> place)>;

// The name by which rate limits know an address. With IPv6, one customer may own all addresses that share their first
// six bytes, so these count as one.
static std::string NameOf(const asio::ip::address& address) {
    if (!address.is_v6() || address.to_v6().is_v4_mapped() || address.is_loopback()) return address.to_string();
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 6, bytes.end(), 0);
    return asio::ip::address_v6(bytes).to_string();
}

// Actions that are waiting, by turn. The action with the lowest turn runs first, see Payers::Turn.
using Turns = std::multimap<double, std::function<void()>>;

struct ServerLoop::Inside {
    class RateLimiter RateLimiter;
    asio::io_context Context{1};
    asio::thread_pool Worker{1}, Background{1};
    Turns Waiting;      // slow requests
    Turns Frames;       // WebSocket frames from addresses that have used more than their share of the server's time
    unsigned Heard = 0; // WebSocket frames handled while slow requests had to wait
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
            bool taken = error == asio::error::address_in_use;
            LogError("Cannot listen on " + address + ":" + std::to_string(port) + ": " + error.message() +
                     (taken ? " by another program. To see which, run: sudo ss -ltnp" : ""));
            return false;
        }
        Acceptors.push_back(acceptor);
        Accept(acceptor, std::move(accepted));
        return true;
    }

    void Accept(std::shared_ptr<tcp::acceptor> acceptor, Accepted accepted) {
        acceptor->async_accept([this, acceptor, accepted](error_code error, tcp::socket socket) {
            if (!acceptor->is_open()) return;
            if (error) { // perhaps there are no more file descriptors; then the next try would fail immediately, too
                LogWarning("Cannot accept a connection: " + error.message());
                return After(1, [=, this] { Accept(acceptor, accepted); });
            }
            error_code ignored;
            socket.set_option(tcp::no_delay(true), ignored);
            if (auto place = RateLimiter.Admit(NameOf(socket.remote_endpoint(ignored).address())))
                accepted(std::move(socket), std::move(place));
            Accept(acceptor, accepted);
        });
    }

    // Handles up to a hundred new events, and then one waiting action: a WebSocket frame or a slow request. Returns
    // false if there was nothing to do. Without the limit of a hundred, a flood of events could keep the waiting
    // actions from being handled.
    // The action with the lowest turn goes first, with one exception: every fiftieth time that a frame would go before
    // a request, the request goes first. Otherwise a request from an address that has used more than its share of the
    // server's time would have to wait as long as other clients keep sending frames.
    bool Work() {
        int done = 0;
        while (done < 100 && Context.poll_one()) ++done;
        if (Frames.empty() && Waiting.empty()) return done > 0;
        bool isFrame =
            !Frames.empty() && (Waiting.empty() || (Frames.begin()->first <= Waiting.begin()->first && ++Heard % 50));
        Turns& turns = isFrame ? Frames : Waiting;
        turns.extract(turns.begin()).mapped()();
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

// How long the server waits for a client that stops sending or reading. The game's own clients give up after 5 seconds.
constexpr std::chrono::seconds PATIENCE{10};

// Calls the action after some seconds, and keeps the session alive until then.
template<class Session, class Action> void After(Session& session, double pause, Action action) {
    auto timer = std::make_shared<GameTimer>(session.Executor(), GameClock::Length(pause));
    timer->async_wait([timer, self = session.shared_from_this(), action](error_code error) {
        if (!error) action(*self);
    });
}

// Returns the client's address. If a proxy on this machine forwards the request, it has added that address at the end
// of X-Forwarded-For. The client itself can write anything before it.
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

// The budgets that a connection uses: that of its address and, once known, that of its account. With addresses alone, a
// whole school would share one budget. With accounts alone, anybody could create thousands of them.
class Payers {
public:
    Payers(RateLimiter& rateLimiter, std::shared_ptr<RateBudget> address)
        : _rateLimiter(rateLimiter)
        , _address(std::move(address)) {}

    // Sets the client's address. Returns false if that address is not admitted.
    bool SetCaller(const std::string& name) {
        return std::exchange(_name, name) == name || (_address = _rateLimiter.Admit(name));
    }
    void SetAccount(const std::string& uid) { _account = uid.empty() ? nullptr : _rateLimiter.Account(uid); }

    // Charges the budgets of the address and the account. Returns how many seconds the client has to wait before it is
    // served, or nothing if one of the budgets is too far in debt.
    std::optional<double> Spend(double seconds) {
        auto pause = _address->Spend(seconds), own = _account ? _account->Spend(seconds) : 0;
        return pause && own ? std::max(pause, own) : std::nullopt;
    }
    // Charges both budgets, and calls next as soon as they allow it. Returns false if one of them is too far in debt.
    template<class Session> bool Pay(Session& session, double seconds, void (Session::*next)()) {
        auto pause = Spend(seconds);
        if (!pause) return false;
        if (*pause > 0)
            After(session, *pause, [next](Session& self) { (self.*next)(); });
        else
            (session.*next)();
        return true;
    }
    double ThrottleDelay() const { return Payer().ThrottleDelay(); }
    template<class Action> void Work(Action action) { // runs the action and charges its time to the caller
        double before = Clock::WorkSeconds();
        action();
        double worked = Clock::WorkSeconds() - before;
        Payer().Work(worked); // calls Payer() only now, since the action may have set the account
        _address->Serve(worked);
    }
    // Slow requests are answered in the order of this value, lowest first. An account that has just asked for a lot
    // comes later, and so does a client without an account.
    double Turn() const { return (_account ? _account->PaidUntil() : TurnOfStranger()) + _address->Behind(); }
    static double TurnOfStranger() { return Clock::Seconds() + 3; }
    bool IsBehind() const { return _address->Behind() > 0; }

private:
    RateBudget& Payer() const { return _account ? *_account : *_address; }

    RateLimiter& _rateLimiter;
    std::string _name; // the client's address according to its latest request
    std::shared_ptr<RateBudget> _address, _account;
};

// What all connections of one port share
struct HttpService {
    std::function<ServerAnswer(const ServerRequest&)> Answer;
    std::function<std::string(const ServerRequest&)> AccountOf;
    std::function<bool(const ServerRequest&)> IsLargeAllowed;
    class RateLimiter& RateLimiter;
    asio::any_io_executor Worker;
    Turns& Waiting;
    std::set<std::string> LargeFrom; // clients that are sending a large body; each may send only one at a time
};

// Reads the requests of one connection and answers them one after another.
struct HttpSession : std::enable_shared_from_this<HttpSession> {
    HttpSession(tcp::socket socket, std::shared_ptr<RateBudget> place, std::shared_ptr<HttpService> service)
        : Stream(std::move(socket))
        , Service(std::move(service))
        , Payers(Service->RateLimiter, std::move(place)) {}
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
        // What a request costs, in seconds of the caller's budget: REQUEST, and BYTE for each byte of the URL's path
        // and query, since a long query may ask about many players.
        constexpr double REQUEST = 1 / 10.0, BYTE = 1 / 5000.0;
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
        // A body of unknown length counts as large.
        if (Parser->chunked() || Parser->content_length().value_or(0) > ServerLoop::SMALL_BODY) {
            bool isAllowed = Service->IsLargeAllowed(Request);
            if (!isAllowed || Service->LargeFrom.size() >= MOST_LARGE ||
                !Service->LargeFrom.insert(Request.Caller).second) {
                header.keep_alive(false); // nobody reads the body, so the connection can't be used again
                return Write({isAllowed ? 503 : 413});
            }
            IsLarge = true;
            Buffer.reserve(ServerLoop::SMALL_BODY); // otherwise the body is read in thousands of small pieces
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
                // Hand back the whole answer: what it refers to may be used and destroyed only on the server's thread.
                asio::post(home, [self = std::move(self), answer = std::move(answer)]() mutable {
                    self->Write(std::move(answer));
                });
            });
        if (answer.Then)
            return void(Service->Waiting.emplace(Payers.Turn(), [self = shared_from_this(), answer] {
                // If the caller has to rest, Write adds this answer to Waiting again after the pause.
                if (double pause = self->Payers.ThrottleDelay(); pause > 0)
                    return After(*self, pause, [answer](HttpSession& session) { session.Write(answer); });
                ServerAnswer last;
                self->Payers.Work([&] { last = answer.Then(); });
                self->Write(std::move(last));
            }));
        auto& message = Parser->get();
        Response = {http::status(answer.Status), message.version()};
        Response.set(http::field::content_type, answer.ContentType);
        Response.keep_alive(message.keep_alive());
        // The reply to HEAD must have no body. A proxy would take the body for the beginning of the next reply.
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
    beast::flat_buffer Buffer{2 * ServerLoop::SMALL_BODY}; // limited, as a client could send an endless chunk header
    std::optional<http::request_parser<http::string_body>> Parser;
    ServerRequest Request;
    bool IsLarge = false; // true while a large body is being read
    http::response<http::string_body> Response;
};

class SocketSession : public AcceptedSocket, public std::enable_shared_from_this<SocketSession> {
public:
    SocketSession(tcp::socket socket, std::shared_ptr<RateBudget> place, RateLimiter& rateLimiter, Turns& crowd)
        : _stream(std::move(socket))
        , _payers(rateLimiter, std::move(place))
        , _crowd(crowd) {}

    void Start(std::function<void(std::shared_ptr<AcceptedSocket>)> connected,
               std::function<std::string(std::string_view target)> page) {
        auto timeout = websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.handshake_timeout = PATIENCE;
        _stream.set_option(timeout);
        _stream.read_message_max(ServerLoop::LARGEST_FRAME);
        Lowest().expires_after(PATIENCE);
        http::async_read(Lowest(), _buffer, _hello, [self = shared_from_this(), connected, page](auto error, size_t) {
            if (error || !self->_payers.SetCaller(CallerOf(self->Lowest().socket(), self->_hello))) return;
            if (!websocket::is_upgrade(self->_hello)) return self->Show(page(std::string(self->_hello.target())));
            self->Lowest().expires_never(); // from now on _stream has its own timeout
            self->_buffer.clear();
            self->_stream.async_accept(self->_hello, [self, connected](error_code error) {
                if (error) return;
                self->_stream.control_callback([&session = *self](websocket::frame_type type, beast::string_view text) {
                    if (type == websocket::frame_type::pong)
                        std::from_chars(text.data(), text.data() + text.size(), session._arrived);
                    session.HearPing();
                });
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

    bool IsBehind() const override {
        // The server sends about 5 KB/s. So a client whose pongs take 2 seconds is not behind.
        constexpr size_t MOST_UNDER_WAY = 16 << 10; // bytes
        // If no pong has ever arrived, a proxy may not pass them on.
        return _arrived && _written + _waiting > _arrived + MOST_UNDER_WAY;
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

    // What a frame costs, in seconds of the caller's budget: FRAME, and BYTE for each of its bytes. A player who is
    // fishing sends ten frames of 100 bytes per second, which uses a third of the budget.
    static constexpr double FRAME = 1 / 100.0, BYTE = 1 / 5000.0;

    // Called for pings and pongs. The library answers pings by itself. That takes as long as handling a frame, and so
    // costs the same.
    void HearPing() {
        if (!_payers.Spend(FRAME)) Cut("sends too much");
    }

    void Read() {
        _stream.async_read(_buffer, [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End();
            if (self->_payers.Pay(*self, FRAME + BYTE * double(self->_buffer.size()), &SocketSession::Hear)) return;
            self->Cut("sends too much");
            self->End();
        });
    }

    void Hear() {
        if (double pause = _payers.ThrottleDelay(); pause > 0)
            return After(*this, pause, [](SocketSession& self) { self.Hear(); });
        if (!_payers.IsBehind()) return HearNow();
        // An address that has used more than its share of the server's time is served after the others. Frames from
        // several such addresses are handled in the order in which they arrived, no matter how much time each address
        // has used. The players at a school together always use more than one address's share. If the address that has
        // used the most time came last, these players would have to wait whenever many new clients connect from
        // elsewhere.
        _crowd.emplace(Payers::TurnOfStranger(), [self = shared_from_this()] { self->HearNow(); });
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
            self->_written += self->_frames.front().size();
            self->_frames.pop_front();
            if (error) return;
            self->Ping();
            if (!self->_frames.empty())
                self->Write();
            else if (self->_closing)
                self->CloseNow();
        });
    }

    // Sends a ping with the number of bytes written so far. The client's pong repeats it, which shows what has arrived.
    void Ping() {
        constexpr size_t STEP = 4 << 10; // bytes between two pings
        if (_isPinging || _closing || _written < _pinged + STEP) return;
        _isPinging = true;
        _pinged = _written;
        std::string text = std::to_string(_written);
        _stream.async_ping({text.data(), text.size()}, [self = shared_from_this()](error_code) {
            self->_isPinging = false;
            self->Ping();
        });
    }

    void CloseNow() {
        _stream.async_close(_reason, [self = shared_from_this()](error_code) {});
    }

    // Disconnects immediately and drops all frames that wait. The next read fails, which calls End.
    void Cut(const std::string& why) {
        if (Lowest().socket().is_open()) LogWarning("Closed a connection: the client " + why);
        _closing = true;
        if (!_frames.empty()) _frames.resize(1); // the first one is being written
        Lowest().close();
    }

    void End() {
        if (auto end = std::exchange(OnEnd, nullptr)) end();
        _closing = true;
        // A handler may hold a shared_ptr to this socket. Drop the handlers, so that the socket can be freed.
        OnText = nullptr;
        OnBinary = nullptr;
    }

    websocket::stream<beast::tcp_stream, false> _stream;
    Payers _payers;
    Turns& _crowd;
    http::request<http::empty_body> _hello;
    beast::flat_buffer _buffer{ServerLoop::SMALL_BODY}; // limited, as the first request could be endless
    std::deque<std::vector<uint8_t>> _frames;
    size_t _waiting = 0, _written = 0, _pinged = 0, _arrived = 0; // bytes
    bool _closing = false, _isPinging = false;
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
    // While a test holds the clock, RunReady does the work that other threads normally do.
    if (Clock::IsHeld()) worker = _inside->Context.get_executor();
    auto service = std::make_shared<HttpService>(std::move(answer), std::move(accountOf), std::move(isLargeAllowed),
                                                 _inside->RateLimiter, worker, _inside->Waiting);
    return _inside->Listen(address, port, [service](auto socket, auto place) {
        std::make_shared<HttpSession>(std::move(socket), std::move(place), service)->Read();
    });
}

bool ServerLoop::ListenWebSocket(const std::string& address, int port,
                                 std::function<void(std::shared_ptr<AcceptedSocket>)> connected,
                                 std::function<std::string(std::string_view target)> page) {
    return _inside->Listen(address, port, [this, connected, page](auto socket, auto place) {
        std::make_shared<SocketSession>(std::move(socket), std::move(place), _inside->RateLimiter, _inside->Frames)
            ->Start(connected, page);
    });
}

void ServerLoop::After(double seconds, std::function<void()> action) { _inside->After(seconds, std::move(action)); }

void ServerLoop::RunInBackground(std::function<void()> work, std::function<void()> then) {
    auto all = [&context = _inside->Context, work, then] {
        work();
        asio::post(context, then);
    };
    // While a test holds the clock, RunReady does the work that other threads normally do.
    if (Clock::IsHeld()) return asio::post(_inside->Context, all);
    asio::post(_inside->Background, all);
}

// Logs exceptions instead of passing them on: one bad request must not end the server.
template<class Action> static bool Shielded(Action action) {
    try {
        return action();
    } catch (const std::exception& error) {
        LogError(std::string("A handler failed: ") + error.what());
        return true;
    }
}

void ServerLoop::Run() {
    constexpr std::chrono::milliseconds A_MOMENT{20}; // how often it checks whether Stop was called
    auto work = asio::make_work_guard(_inside->Context);
    while (!_inside->Ends) Shielded([&] { return _inside->Work() || _inside->Context.run_one_for(A_MOMENT); });
    // Wait for work on other threads, since it may use objects that are destroyed after Run.
    for (asio::thread_pool* threads : {&_inside->Worker, &_inside->Background}) {
        threads->stop();
        threads->join();
    }
}

bool ServerLoop::RunReady() {
    return Shielded([this] { return _inside->Work(); });
}

// Must not take a lock: a signal handler may call this, and the thread that it has interrupted could hold the lock.
void ServerLoop::Stop() { _inside->Ends = true; }

}
