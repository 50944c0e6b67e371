#include "engine/net/network_thread.h"

#include "engine/clock.h"

#include <boost/asio/executor_work_guard.hpp>
#include <thread>

namespace tidewake {

using boost::asio::ip::tcp;

namespace {

struct Running {
    boost::asio::io_context Context{1};
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> Work{Context.get_executor()};
    std::thread Thread;

    void SetThread(bool has) {
        if (has == Thread.joinable()) return;
        if (has) {
            Context.restart();
            Thread = std::thread([this] { Context.run(); });
        } else {
            Context.stop();
            Thread.join();
            Context.restart();
        }
    }
    ~Running() { SetThread(false); }
};

}

boost::asio::io_context& NetworkThread::Context() {
    static Running running;
    running.SetThread(!Clock::IsHeld());
    return running.Context;
}

bool NetworkThread::RunReady() { return Context().poll() > 0; }

void NetworkThread::Resolve(tcp::resolver& resolver, const std::string& host, const std::string& port, Found found) {
    boost::system::error_code error;
    auto address = boost::asio::ip::make_address(host, error);
    if (error) return resolver.async_resolve(host, port, std::move(found));
    tcp::endpoint place(address, uint16_t(std::atoi(port.c_str())));
    found({}, tcp::resolver::results_type::create(place, host, port));
}

boost::asio::ssl::context& NetworkThread::Tls() {
    static boost::asio::ssl::context* tls = [] {
        auto* context = new boost::asio::ssl::context(boost::asio::ssl::context::tls_client);
        context->set_default_verify_paths();
        context->set_verify_mode(boost::asio::ssl::verify_peer);
        return context;
    }();
    return *tls;
}

}
