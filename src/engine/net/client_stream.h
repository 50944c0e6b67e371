// A client's connection, with or without TLS. Both use the same type, because the compiler needs half a minute to
// compile the network library's templates for each type of stream. Include this file only where necessary, since it
// includes that library.
#pragma once

#include "engine/net/game_timer.h"
#include "engine/net/network_thread.h"
#include "engine/net/url.h"

#include <boost/beast/core/buffers_range.hpp>
#include <boost/beast/core/role.hpp>

namespace tidewake {

class ClientStream {
public:
    ClientStream();
    ~ClientStream();

    // The function `connected` must keep the owner of this stream alive until it is called.
    void Connect(const Url& url, std::function<void(boost::system::error_code)> connected);
    void Close(); // also works while Connect is in progress

    // Functions that the network library requires of a stream. Each call may read or write only a part of the data.
    using executor_type = boost::asio::any_io_executor;
    executor_type get_executor() { return _socket.get_executor(); }

    template<class Buffers, class Handler> void async_read_some(const Buffers& buffers, Handler&& handler) {
        boost::asio::mutable_buffer first;
        for (boost::asio::mutable_buffer buffer : boost::beast::buffers_range_ref(buffers))
            if (!first.size()) first = buffer;
        Read(first, Copyable(std::move(handler)));
    }
    template<class Buffers, class Handler> void async_write_some(const Buffers& buffers, Handler&& handler) {
        // Write several buffers at once, so that the header and the body of a message are sent together.
        Pieces pieces;
        size_t count = 0;
        for (boost::asio::const_buffer buffer : boost::beast::buffers_range_ref(buffers))
            if (buffer.size() && count < pieces.size()) pieces[count++] = buffer;
        Write(pieces, Copyable(std::move(handler)));
    }
    template<class Handler>
    friend void async_teardown(boost::beast::role_type, ClientStream& stream, Handler&& handler) {
        stream.End(Copyable(std::move(handler)));
    }
    friend void beast_close_socket(ClientStream& stream) { stream.Close(); }

private:
    using Pieces = std::array<boost::asio::const_buffer, 8>;
    using Moved = std::function<void(boost::system::error_code, size_t)>;
    void Read(boost::asio::mutable_buffer buffer, Moved moved);
    void Write(const Pieces& pieces, Moved moved);
    void End(std::function<void(boost::system::error_code)> ended);

    template<class Handler> static auto Copyable(Handler handler) {
        return [kept = std::make_shared<Handler>(std::move(handler))](auto... results) { (*kept)(results...); };
    }

    struct Tls;
    boost::asio::ip::tcp::resolver _resolver{NetworkThread::Context()};
    boost::asio::ip::tcp::socket _socket{NetworkThread::Context()};
    GameTimer _connectTimer{NetworkThread::Context()};
    std::unique_ptr<Tls> _tls; // null if the connection doesn't use TLS
};

}
