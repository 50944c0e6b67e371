// Small HTTP and WebSocket servers that share one thread, for the game's servers and for tests. All handlers are called
// inside Run, so what they share needs no locks.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct ServerRequest {
    std::string Method, Target, Body; // Target includes the query
    std::string Authorization;
    std::string LocalAddress; // the server's address to which the request was sent
    std::string Caller;       // the client's address, even if a proxy on this machine forwards the request
    bool IsOfPage = false;    // sent by a web page in a browser
};

struct ServerAnswer {
    int Status = 200;
    std::string Body;
    std::string ContentType = "application/json";

    // For answers that take long to prepare. The server first calls Work on another thread, and then Then on its own
    // thread. Then returns the actual answer. Before it calls Then, the server handles waiting WebSocket frames and
    // requests whose answers have no Then. But even if new frames and requests never stop coming, it calls Then after a
    // while.
    std::function<void()> Work;
    std::function<ServerAnswer()> Then;
    // For answers that are given later: Later receives a function that must be called with the answer.
    std::function<void(std::function<void(ServerAnswer)> give)> Later;
};

// One connected client. After the connection has ended, the object can still be used, but sends nothing.
class AcceptedSocket {
public:
    // Maximum number of bytes that may wait to be sent to the client. In a full game room, the server sends about as
    // much to each client in three minutes.
    static constexpr size_t MOST_WAITING = 1 << 20;

    virtual ~AcceptedSocket() = default;
    virtual void SendBinary(std::vector<uint8_t> frame) = 0;
    virtual void Close(uint16_t code = 1000, std::string reason = "") = 0; // after all frames have been sent
    // Sets the client's account, whose rate limit then applies to the client's frames.
    virtual void SetAccount(const std::string& uid) = 0;
    // True if much of what was sent hasn't arrived yet. Then leave out what will soon be outdated. Otherwise, the
    // client would receive everything later and later.
    virtual bool IsBehind() const { return false; }

    std::function<void(std::string_view text)> OnText;
    std::function<void(std::span<const uint8_t> frame)> OnBinary;
    std::function<void()> OnEnd; // called once when the connection ends, but not after Close
};

// Clients that send too much are slowed down and, if they continue, disconnected. Clients that don't read are
// disconnected, too. Clients that cause much work have to wait before their next request is handled.
class ServerLoop {
public:
    ServerLoop();
    ~ServerLoop();

    // ListenHttp and ListenWebSocket return false, with the reason in the log, if the address can't be used. Before the
    // body of an HTTP request is read, accountOf returns the account whose budget the request uses, if any, and
    // isLargeAllowed returns whether the body may be longer than SMALL_BODY.
    bool ListenHttp(
        const std::string& address, int port, std::function<ServerAnswer(const ServerRequest&)> answer,
        std::function<std::string(const ServerRequest& header)> accountOf = [](auto&) { return ""; },
        std::function<bool(const ServerRequest& header)> isLargeAllowed = [](auto&) { return false; });
    // If a browser opens this address, it shows the plain text that `page` returns.
    bool ListenWebSocket(
        const std::string& address, int port, std::function<void(std::shared_ptr<AcceptedSocket>)> connected,
        std::function<std::string(std::string_view target)> page = [](auto) { return ""; });

    void After(double seconds, std::function<void()> action); // seconds on the game's clock
    // Runs `work` on another thread, one call at a time. Afterwards, runs `then` on the server's thread.
    void RunInBackground(std::function<void()> work, std::function<void()> then);
    void Run();      // returns after Stop, once all work on other threads has ended
    bool RunReady(); // instead of Run: handles what is ready; false if there was nothing
    void Stop();     // may be called from any thread or signal handler

    static constexpr size_t SMALL_BODY = 64 << 10, LARGEST_BODY = 8 << 20, LARGEST_FRAME = 2 << 10;

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
};

}
