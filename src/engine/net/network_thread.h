// The thread that runs all client connections. While a test holds the clock, there is no such thread, and the test
// calls RunReady instead. Include this file only where necessary, as it includes the network library.
#pragma once

#include "engine/standard.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>

namespace tidewake {

class NetworkThread {
public:
    static boost::asio::io_context& Context();
    static bool RunReady(); // while the clock is held: runs all work that is ready; false if there was none

    // Looks up the addresses of a host. If the host is already an IP address, found is called immediately.
    using Found = std::function<void(boost::system::error_code, boost::asio::ip::tcp::resolver::results_type)>;
    static void Resolve(boost::asio::ip::tcp::resolver& resolver, const std::string& host, const std::string& port,
                        Found found);

    static boost::asio::ssl::context& Tls(); // checks certificates against the system's list
};

}
