// A connection between clients and a server that a test can slow down, hold or cut. Data arrives in the order in which
// it was sent.
#pragma once

#include "engine/clock.h"

#include <arpa/inet.h>
#include <atomic>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace tidewake {

class FaultyProxy {
public:
    // Listens at the address "from", and forwards all connections to "to", on the same port.
    FaultyProxy(const std::string& from, const std::string& to, int port) : _target(Address(to, port)) {
        _listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        int yes = 1;
        setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        sockaddr_in own = Address(from, port);
        if (bind(_listener, reinterpret_cast<sockaddr*>(&own), sizeof own) || listen(_listener, 16))
            throw std::runtime_error("The proxy cannot listen at " + from);
        if (!Clock::IsHeld()) // if the test controls the clock, it calls RunReady itself
            _thread = std::thread([this] {
                while (!_ends) RunReady(2);
            });
    }
    ~FaultyProxy() {
        _ends = true;
        if (_thread.joinable()) _thread.join();
        for (auto& way : _ways) way.Close();
        close(_listener);
    }

    void Delay(double seconds) { _delay = seconds; }             // delays all data sent from now on, in each direction
    void DelayNewCallers(double seconds) { _farther = seconds; } // additional delay for new connections
    void Narrow(double rate) { _width = rate; }                  // bytes per second and connection, in each direction
    void Hold(bool hold) { _holds = hold; }                      // nothing passes, but nothing is lost
    void HoldAnswers(bool hold) { _deafens = hold; }             // requests pass, but replies are held back
    void Cut() { _order = CUT; }        // closes all connections at both ends; data on its way is lost
    void HalfClose() { _order = HALF; } // the client sees the server hang up, but can still send

    // Changes data on its way to the client.
    void Rewrite(std::function<void(std::string& words)> change) { _change = std::move(change); }

    bool RunReady(int patience = 0) { // patience: milliseconds to wait for a new connection; true if anything happened
        _moved = false;
        pollfd waits{_listener, POLLIN, 0};
        if (poll(&waits, 1, patience) > 0) Accept();
        Order order = _order.exchange(NONE);
        if (order == CUT) {
            for (auto& way : _ways) way.Close();
            _ways.clear();
        }
        for (auto& way : _ways) {
            if (order == HALF && way.ToClient) way.Ended = true;
            Pass(way);
        }
        return _moved || order != NONE;
    }

private:
    enum Order { NONE, CUT, HALF };
    struct Way { // one direction of one connection
        int From, To;
        bool ToClient;
        double Farther;
        std::deque<std::pair<double, std::string>> Under; // data on its way, and when it is due
        bool Ended = false, Shut = false;
        double FreeAt = 0; // when all data so far will have passed, see Narrow
        void Close() const {
            if (ToClient) close(From), close(To); // the other direction uses the same two sockets
        }
    };

    static sockaddr_in Address(const std::string& address, int port) {
        sockaddr_in result{};
        result.sin_family = AF_INET;
        result.sin_port = htons(uint16_t(port));
        inet_pton(AF_INET, address.c_str(), &result.sin_addr);
        return result;
    }

    void Accept() {
        _moved = true;
        int client = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC);
        int server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        if (connect(server, reinterpret_cast<sockaddr*>(&_target), sizeof _target)) {
            close(client);
            close(server);
            return;
        }
        for (int yes = 1; int end : {client, server}) setsockopt(end, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        _ways.push_back({client, server, false, _farther, {}});
        _ways.push_back({server, client, true, _farther, {}});
    }
    void Pass(Way& way) {
        char bytes[16384];
        while (!way.Ended) {
            ssize_t count = recv(way.From, bytes, sizeof bytes, MSG_DONTWAIT);
            if (count > 0) {
                double width = _width;
                way.FreeAt = std::max(way.FreeAt, Clock::Seconds()) + (width > 0 ? double(count) / width : 0);
                way.Under.emplace_back(way.FreeAt + _delay + way.Farther, std::string(bytes, size_t(count)));
            } else if (count == 0 || errno != EAGAIN) {
                way.Ended = true;
            } else {
                break;
            }
        }
        while (!_holds && !(_deafens && way.ToClient) && !way.Under.empty() &&
               way.Under.front().first <= Clock::Seconds()) {
            _moved = true;
            std::string& words = way.Under.front().second;
            if (_change && way.ToClient) _change(words);
            if (send(way.To, words.data(), words.size(), MSG_NOSIGNAL) < 0) way.Ended = true;
            way.Under.pop_front();
        }
        if (way.Ended && way.Under.empty() && !std::exchange(way.Shut, true)) {
            _moved = true;
            shutdown(way.To, SHUT_WR);
        }
    }

    sockaddr_in _target;
    int _listener = -1;
    std::list<Way> _ways;
    bool _moved = false;
    std::atomic<double> _delay = 0, _farther = 0, _width = 0;
    std::atomic<bool> _holds = false, _deafens = false, _ends = false;
    std::atomic<Order> _order = NONE;
    std::function<void(std::string& words)> _change;
    std::thread _thread;
};

}
