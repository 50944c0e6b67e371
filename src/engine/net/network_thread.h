// The thread that all client connections run on. Included by few sources: it brings the network library along.
#pragma once

#include "engine/standard.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>

namespace tidewake {

class NetworkThread {
public:
    static boost::asio::io_context& Context();
    static boost::asio::ssl::context& Tls(); // checks certificates against the system's list
};

}
