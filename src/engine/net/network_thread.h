// The thread that all client connections run on; while a test holds the clock it stands, and the test runs what there
// is to do. Included by few sources: it brings the network library along.
#pragma once

#include "engine/standard.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>

namespace tidewake {

class NetworkThread {
public:
    static boost::asio::io_context& Context();
    static bool RunReady(); // while the clock is held: whether there was anything to do

    // Where a host can be reached. An address needs no asking.
    using Found = std::function<void(boost::system::error_code, boost::asio::ip::tcp::resolver::results_type)>;
    static void Resolve(boost::asio::ip::tcp::resolver& resolver, const std::string& host, const std::string& port,
                        Found found);

    static boost::asio::ssl::context& Tls(); // checks certificates against the system's list
};

}
