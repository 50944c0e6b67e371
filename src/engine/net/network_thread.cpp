#include "engine/net/network_thread.h"

#include <boost/asio/executor_work_guard.hpp>
#include <thread>

namespace tidewake {

namespace {

struct Running {
    boost::asio::io_context Context{1};
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> Work{Context.get_executor()};
    std::thread Thread{[this] { Context.run(); }};

    ~Running() {
        Context.stop();
        Thread.join();
    }
};

}

boost::asio::io_context& NetworkThread::Context() {
    static Running running;
    return running.Context;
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
