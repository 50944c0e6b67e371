#include "engine/net/client_stream.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace tidewake {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using boost::system::error_code;

struct ClientStream::Tls : beast::ssl_stream<tcp::socket&> {
    using ssl_stream::ssl_stream;
};

ClientStream::ClientStream() = default;
ClientStream::~ClientStream() = default;

void ClientStream::Connect(const Url& url, std::function<void(error_code)> connected) {
    NetworkThread::Resolve(_resolver, url.Host, url.Port, [this, url, connected](error_code error, auto results) {
        if (error) return connected(error);
        // Some addresses never answer, usually because a firewall drops IPv6. So limit the time for each address except
        // the last one. Next time, start with the address that has answered.
        static asio::ip::address answered; // used only by the network thread
        std::vector<tcp::endpoint> endpoints(results.begin(), results.end());
        std::ranges::stable_partition(endpoints, [](auto& endpoint) { return endpoint.address() == answered; });
        auto limit = GameClock::Length(2 / std::max(1.0, double(endpoints.size()) - 1));
        auto startNext = [this, connected, limit, left = endpoints.size()](error_code, const tcp::endpoint&) mutable {
            _connectTimer.expires_after(limit);
            if (--left)
                _connectTimer.async_wait([this, connected](error_code error) {
                    if (!error && _connectTimer.expiry() <= GameClock::now()) _socket.cancel(error);
                });
            return true;
        };
        auto finish = [this, url, connected](error_code error, const tcp::endpoint& endpoint) {
            _connectTimer.expires_at(GameClock::time_point::max());
            if (error) return connected(error);
            answered = endpoint.address();
            // Send small packets immediately, without waiting until the previous one is acknowledged.
            error_code ignored;
            _socket.set_option(tcp::no_delay(true), ignored);
            if (!url.IsSecure()) return connected({});
            _tls = std::make_unique<Tls>(_socket, NetworkThread::Tls());
            SSL_set_tlsext_host_name(_tls->native_handle(), url.Host.c_str());
            _tls->set_verify_callback(asio::ssl::host_name_verification(url.Host));
            _tls->async_handshake(asio::ssl::stream_base::client, connected);
        };
        asio::async_connect(_socket, endpoints, startNext, finish);
    });
}

void ClientStream::Close() {
    _resolver.cancel();
    error_code ignored;
    _socket.close(ignored);
}

void ClientStream::Read(asio::mutable_buffer buffer, Moved moved) {
    if (_tls)
        _tls->async_read_some(buffer, std::move(moved));
    else
        _socket.async_read_some(buffer, std::move(moved));
}

void ClientStream::Write(const Pieces& pieces, Moved moved) {
    if (_tls)
        _tls->async_write_some(pieces, std::move(moved));
    else
        _socket.async_write_some(pieces, std::move(moved));
}

void ClientStream::End(std::function<void(error_code)> ended) {
    if (_tls)
        beast::async_teardown(beast::role_type::client, *_tls, std::move(ended));
    else
        beast::websocket::async_teardown(beast::role_type::client, _socket, std::move(ended));
}

}
