#include "engine/net/web_socket.h"

#include "engine/net/client_stream.h"
#include "engine/net/game_timer.h"
#include "engine/scene.h"

#include <atomic>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;

namespace {

constexpr size_t LARGEST_FRAME = 4 << 20;

// All private functions except Queue run on the network thread.
class Connection : public WebSocket, public std::enable_shared_from_this<Connection> {
public:
    Connection(Url url, Component& owner, Handlers handlers)
        : _url(std::move(url))
        , _owner(owner)
        , _handlers(std::make_shared<Handlers>(std::move(handlers))) {}

    void Start() {
        asio::post(NetworkThread::Context(), [self = shared_from_this()] {
            self->Watch();
            self->_stream.next_layer().Connect(self->_url, [self](error_code error) {
                if (error) return self->Fail(error);
                self->Handshake();
            });
        });
    }

    void SendText(std::string text) override { Queue({text.begin(), text.end()}, true); }
    void SendBinary(std::vector<uint8_t> frame) override { Queue(std::move(frame), false); }
    bool IsOpen() const override { return _open; }

    void Close() override {
        _quiet = true;
        _open = false;
        asio::post(NetworkThread::Context(), [self = shared_from_this()] {
            self->_closing = true;
            if (self->_frames.empty()) self->CloseNow();
        });
    }

private:
    struct Frame {
        std::vector<uint8_t> Bytes;
        bool IsText;
    };

    // Checks every second whether the server is still there. If it stays silent for too long, the connection ends.
    void Watch() {
        // Longest silence in seconds: PATIENCE while the connection opens or closes, SILENCE while it is open.
        constexpr double PATIENCE = 5, SILENCE = 20;
        _watch.expires_after(GameClock::Length(1));
        _watch.async_wait([self = shared_from_this()](error_code error) {
            if (error || self->_ended) return;
            double silence = Clock::Seconds() - self->_heard;
            if (silence > (self->_open ? SILENCE : PATIENCE)) {
                self->Fail(beast::error::timeout);
                return self->_stream.next_layer().Close();
            }
            if (self->_open && silence > SILENCE / 2 && !std::exchange(self->_pings, true))
                self->_stream.async_ping({}, [self](error_code) { self->_pings = false; });
            self->Watch();
        });
    }

    void Handshake() {
        _heard = Clock::Seconds();
        _stream.read_message_max(LARGEST_FRAME);
        _stream.control_callback([this](auto, auto) { _heard = Clock::Seconds(); });
        _stream.async_handshake(_url.Host + ":" + _url.Port, _url.Target,
                                [self = shared_from_this()](error_code error) {
                                    if (error) return self->Fail(error);
                                    if (self->_quiet) return self->CloseNow();
                                    self->_heard = Clock::Seconds();
                                    self->_open = true;
                                    Scene::Post(self->_owner, [self] {
                                        if (!self->_quiet && self->_handlers->Open) self->_handlers->Open();
                                    });
                                    self->Read();
                                });
    }

    void Read() {
        _stream.async_read(_buffer, [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->Fail(error);
            self->_heard = Clock::Seconds();
            auto data = self->_buffer.cdata();
            if (self->_stream.got_binary() && !self->_quiet && self->_handlers->Binary)
                self->_handlers->Binary({static_cast<const uint8_t*>(data.data()), data.size()});
            self->_buffer.clear();
            self->Read();
        });
    }

    void Queue(std::vector<uint8_t> bytes, bool isText) {
        asio::post(NetworkThread::Context(),
                   [self = shared_from_this(), frame = Frame{std::move(bytes), isText}]() mutable {
                       if (self->_closing) return;
                       self->_frames.push_back(std::move(frame));
                       if (self->_frames.size() == 1) self->Write();
                   });
    }

    void Write() {
        _stream.text(_frames.front().IsText);
        _stream.async_write(asio::buffer(_frames.front().Bytes), [self = shared_from_this()](error_code error, size_t) {
            self->_frames.pop_front();
            if (error) return; // Read reports the error
            if (!self->_frames.empty())
                self->Write();
            else if (self->_closing)
                self->CloseNow();
        });
    }

    void CloseNow() {
        if (_stream.is_open())
            _stream.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) {});
        else
            _stream.next_layer().Close();
    }

    // Called when the server closes the connection or an error ends it. Calls the Close or Error handler, but only the
    // first time.
    void Fail(error_code error) {
        _open = false;
        _watch.cancel();
        if (std::exchange(_ended, true) || _quiet) return;
        if (error == websocket::error::closed) {
            if (_handlers->Close) _handlers->Close(_stream.reason().code, _stream.reason().reason.c_str());
        } else if (_handlers->Error) {
            _handlers->Error(error.message());
        }
    }

    Url _url;
    Weak<Component> _owner;
    std::shared_ptr<Handlers> _handlers;
    websocket::stream<ClientStream, false> _stream; // no compression: frames are small
    beast::flat_buffer _buffer;
    std::deque<Frame> _frames;
    GameTimer _watch{NetworkThread::Context()};
    double _heard = Clock::Seconds();
    bool _closing = false, _ended = false, _pings = false;
    std::atomic<bool> _open = false, _quiet = false;
};

}

std::shared_ptr<WebSocket> WebSocket::Connect(const std::string& address, Component& owner, Handlers handlers) {
    auto url = Url::Parse(address);
    if (!url || !url->Scheme.starts_with("ws")) {
        if (handlers.Error) handlers.Error("No address: " + address);
        return nullptr;
    }
    auto connection = std::make_shared<Connection>(*url, owner, std::move(handlers));
    connection->Start();
    return connection;
}

}
