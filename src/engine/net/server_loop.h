// The other end: small HTTP and WebSocket servers that share one thread, for the local servers and for tests. Every
// handler runs inside Run, so what they share needs no locks.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct ServerRequest {
    std::string Method, Target, Body; // the target with its query
    std::string Authorization;
    std::string LocalAddress; // the address it came in on
    std::string Caller;       // the address it came from, behind a proxy of this machine, too
    bool IsOfPage = false;    // a web page has a browser send it
};

struct ServerAnswer {
    int Status = 200;
    std::string Body;
    std::string ContentType = "application/json";

    // What takes long is Work, which runs on a thread of its own. Then gives the answer that counts, in its turn:
    // whatever is answered at once goes first, and so do the frames of sockets, but for those of an address that has
    // had more than its share.
    std::function<void()> Work;
    std::function<ServerAnswer()> Then;
    // Or somebody else gives it, later.
    std::function<void(std::function<void(ServerAnswer)> give)> Later;
};

// One connected client. It stays usable after its end; then nothing is sent.
class ServerSocket {
public:
    static constexpr size_t MOST_WAITING = 1 << 20; // bytes: all that a full room tells in a minute

    virtual ~ServerSocket() = default;
    virtual void SendBinary(std::vector<uint8_t> frame) = 0;
    virtual void Close(uint16_t code = 1000, std::string reason = "") = 0; // after what was sent
    virtual void SetAccount(const std::string& uid) = 0;                   // which pays for what it says

    std::function<void(std::string_view text)> OnText;
    std::function<void(std::span<const uint8_t> frame)> OnBinary;
    std::function<void()> OnEnd; // once, however it ended; not after Close
};

// Whoever says too much waits, and is sent away when he goes on; so is who does not read. Who asks for what takes long
// rests in between.
class ServerLoop {
public:
    ServerLoop();
    ~ServerLoop();

    // Each listens from now on; false, with the reason in the log, when the address cannot be had. The header, all of
    // a request but the body, tells which account pays for it, if any, and whether its body may be longer than
    // SMALL_BODY.
    bool ListenHttp(
        const std::string& address, int port, std::function<ServerAnswer(const ServerRequest&)> answer,
        std::function<std::string(const ServerRequest& header)> accountOf = [](auto&) { return ""; },
        std::function<bool(const ServerRequest& header)> isLargeAllowed = [](auto&) { return false; });
    // Whoever comes with a browser reads a page, in plain text.
    bool ListenWebSocket(
        const std::string& address, int port, std::function<void(std::shared_ptr<ServerSocket>)> connected,
        std::function<std::string(std::string_view target)> page = [](auto) { return ""; });

    void After(double seconds, std::function<void()> action);           // on the game's clock
    void Aside(std::function<void()> work, std::function<void()> then); // work on a thread of its own, one by one
    void Run();                                                         // until Stop; then nothing runs any more
    bool RunReady(); // in place of Run: what there is to do now, if anything
    void Stop();     // from any thread, and from a signal's handler

    static constexpr size_t SMALL_BODY = 64 << 10, LARGEST_BODY = 8 << 20, LARGEST_FRAME = 2 << 10;

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
};

}
