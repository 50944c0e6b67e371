// Uses real sockets, on a loopback address that only this process uses.

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/net/http_client.h"
#include "engine/net/network_thread.h"
#include "engine/net/server_loop.h"
#include "engine/net/url.h"
#include "engine/net/web_socket.h"
#include "engine/scene.h"
#include "tests/own_address.h"

#include <arpa/inet.h>
#include <deque>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <thread>

// For the name "two.example", finds two addresses of this process. For all others, it does what the system's does.
extern "C" int getaddrinfo(const char* name, const char* port, const addrinfo* hints, addrinfo** found) {
    auto* find = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || std::string_view(name) != "two.example") return find(name, port, hints, found);
    if (int error = find(tidewake::AddressBehind(251).c_str(), port, hints, found)) return error;
    return find(tidewake::AddressBehind(252).c_str(), port, hints, &(*found)->ai_next);
}

namespace tidewake {
namespace {

constexpr int HTTP_PORT = 18080, SOCKET_PORT = 18090;

// A server that runs on its own thread.
struct ServerThread {
    ServerLoop Loop;
    std::thread Thread;
    void Run() {
        Thread = std::thread([this] { Loop.Run(); });
    }
    ~ServerThread() {
        Loop.Stop();
        if (Thread.joinable()) Thread.join();
    }
};

template<class Condition> bool WaitFor(Condition condition, double seconds = 5) {
    for (double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) {
        if (condition()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
}

TEST(HttpTest, ReadsResponsesAndReportsErrors) {
    ServerThread server;
    ASSERT_TRUE(server.Loop.ListenHttp(OwnAddress(), HTTP_PORT, [](const ServerRequest& request) {
        if (request.Target == "/empty") return ServerAnswer{204};
        return ServerAnswer{request.Method == "PUT" ? 201 : 404,
                            request.Target + "|" + request.Body + "|" + request.Authorization};
    }));
    server.Run();
    std::string base = "http://" + OwnAddress() + ":" + std::to_string(HTTP_PORT);

    HttpRequest put("PUT", base + "/a?b=1#c");
    put.AddHeader("Authorization", "Basic x");
    put.SetBody("body");
    put.Send();
    HttpRequest empty("GET", base + "/empty"), refused("GET", "http://" + OwnAddress() + ":18099/"),
        wrong("GET", "file:///etc/passwd"), strange("GET", "http://127.0.0.1:" + std::string(70000, '0') + "80/");
    for (HttpRequest* request : {&empty, &refused, &wrong, &strange}) request->Send();
    for (HttpRequest* request : {&put, &empty, &refused, &wrong, &strange})
        ASSERT_TRUE(WaitFor([&] { return request->IsDone(); }));
    EXPECT_EQ(put.Response().Status, 201);
    EXPECT_EQ(put.Response().Body, "/a?b=1|body|Basic x");
    EXPECT_EQ(*put.Response().Header("content-type"), "application/json");
    EXPECT_EQ(empty.Response().Status, 204);
    EXPECT_FALSE(empty.Response().Body);
    EXPECT_TRUE(refused.Response().NetworkError && !refused.Response().ErrorText.empty() &&
                refused.Response().Status == 0);
    EXPECT_TRUE(wrong.Response().NetworkError && strange.Response().NetworkError);
    EXPECT_EQ(PercentEncode("R1?x/ä-_.~"), "R1%3Fx%2F%C3%A4-_.~");
}

// A hostile server could fill the memory with an endless response.
TEST(HttpTest, AbortsAnEndlessResponse) {
    int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in own{.sin_family = AF_INET, .sin_port = htons(HTTP_PORT)};
    inet_pton(AF_INET, OwnAddress().c_str(), &own.sin_addr);
    ASSERT_TRUE(!bind(listener, reinterpret_cast<sockaddr*>(&own), sizeof own) && !listen(listener, 1));
    HttpRequest request("GET", "http://" + OwnAddress() + ":" + std::to_string(HTTP_PORT) + "/");
    request.Send();
    int caller = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
    constexpr std::string_view HEADER = "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n1;";
    send(caller, HEADER.data(), HEADER.size(), 0);
    const std::string bytes(1 << 16, 'x');
    constexpr size_t LIMIT = 50'000'000;
    size_t sent = 0; // bytes
    while (!request.IsDone() && sent < LIMIT)
        sent += size_t(std::max<ssize_t>(send(caller, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT), 0));
    close(caller);
    close(listener);
    EXPECT_LT(sent, LIMIT);
    EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }) && request.Response().NetworkError);
}

TEST(HttpTest, ARequestCanBeDestroyedBeforeTheServerAnswers) {
    ServerThread server; // accepts connections but never answers, as its loop doesn't run
    ASSERT_TRUE(server.Loop.ListenHttp(OwnAddress(), HTTP_PORT, [](const ServerRequest&) { return ServerAnswer{}; }));
    auto request =
        std::make_unique<HttpRequest>("GET", "http://" + OwnAddress() + ":" + std::to_string(HTTP_PORT) + "/");
    request->Send();
    EXPECT_FALSE(WaitFor([&] { return request->IsDone(); }, 0.1));
    request.reset(); // cancels the request
}

// Firewalls often drop all packets to a server's IPv6 address, while its IPv4 address works.
TEST(HttpTest, TriesTheNextAddressIfOneNeverAnswers) {
    int silent = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0),
        caller = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(HTTP_PORT)};
    inet_pton(AF_INET, AddressBehind(251).c_str(), &place.sin_addr);
    auto* address = reinterpret_cast<sockaddr*>(&place);
    ASSERT_TRUE(!bind(silent, address, sizeof place) && !listen(silent, 0));
    ASSERT_FALSE(connect(caller, address, sizeof place)); // fills the queue: further callers get no answer
    ServerThread server;
    ASSERT_TRUE(server.Loop.ListenHttp(AddressBehind(252), HTTP_PORT, [](auto&) { return ServerAnswer{204}; }));
    server.Run();
    for (double seconds : {4.0, 1.0}) { // the second request begins with the address that has answered
        HttpRequest request("GET", "http://two.example:" + std::to_string(HTTP_PORT) + "/");
        request.Send();
        EXPECT_TRUE(WaitFor([&] { return request.IsDone(); }, seconds) && request.Response().Status == 204);
    }
    close(caller);
    close(silent);
}

TEST(ServerLoopTest, RunReturnsOnlyAfterTheWorkOnBackgroundThreadsHasEnded) {
    ServerLoop loop;
    std::atomic<bool> isOver = false;
    auto work = [&] {
        loop.Stop();
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        isOver = true;
    };
    loop.RunInBackground(work, [] {});
    loop.Run();
    EXPECT_TRUE(isOver);
}

class Holder : public Component {};

struct SocketTest : testing::Test {
    Scene TestScene;
    Holder& Owner = NewChild<Holder>(TestScene.Root());

    struct CallLog {
        std::mutex Lock;
        std::string Text;

        void Note(const std::string& text) {
            std::lock_guard lock(Lock);
            Text += text + " ";
        }
        std::string Read() {
            std::lock_guard lock(Lock);
            return Text;
        }
    };
    std::shared_ptr<CallLog> Notes = std::make_shared<CallLog>(); // a connection may outlive its test

    std::shared_ptr<WebSocket> Connect() {
        return WebSocket::Connect(
            "ws://" + OwnAddress() + ":" + std::to_string(SOCKET_PORT) + "/", Owner,
            {[notes = Notes] { notes->Note("open"); },
             [notes = Notes](auto frame) { notes->Note("binary" + std::to_string(frame.size())); },
             [notes = Notes](uint16_t code, auto& reason) { notes->Note("close" + std::to_string(code) + reason); },
             [notes = Notes](auto&) { notes->Note("error"); }});
    }
    bool WaitForNotes(const std::string& notes) {
        return WaitFor([&] {
            TestScene.RunFrame(1 / 60.0);
            return Notes->Read() == notes;
        });
    }
};

TEST_F(SocketTest, SendsFramesBothWaysAndReportsTheDisconnectionOnce) {
    ServerThread server;
    server.Loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<AcceptedSocket> socket) {
        socket->OnText = [this, socket = std::weak_ptr(socket)](std::string_view text) {
            Notes->Note("text:" + std::string(text));
            socket.lock()->SendBinary(std::vector<uint8_t>(1000));
        };
        socket->OnBinary = [socket = std::weak_ptr(socket)](std::span<const uint8_t>) {
            socket.lock()->Close(4001, "bye");
        };
        socket->OnEnd = [this] { Notes->Note("end"); };
    });
    server.Run();
    auto socket = Connect();
    EXPECT_TRUE(WaitForNotes("open "));
    socket->SendText("token");
    EXPECT_TRUE(WaitForNotes("open text:token binary1000 "));
    socket->SendBinary({1, 2, 3});
    EXPECT_TRUE(WaitForNotes("open text:token binary1000 close4001bye "));
    EXPECT_FALSE(socket->IsOpen());

    Notes = std::make_shared<CallLog>();
    socket = Connect();
    EXPECT_TRUE(WaitForNotes("open "));
    socket->Close(); // only the server notes "end", because the client's own Close callback isn't called
    EXPECT_TRUE(WaitForNotes("open end "));
}

TEST_F(SocketTest, ReportsAnErrorIfThereIsNoServer) {
    auto socket = Connect();
    EXPECT_TRUE(WaitForNotes("error "));
    EXPECT_FALSE(socket->IsOpen());
}

// How a server copes with hostile or broken clients. Only the tests move the clock, so that simulated minutes pass in
// an instant.
struct OverloadTest : SocketTest {
    OverloadTest() { Clock::Hold(); }
    ~OverloadTest() override { Clock::SetRate(1); }

    // A plain TCP connection that can send anything.
    struct Raw {
        int Socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        std::string Heard;

        explicit Raw(int port) {
            sockaddr_in to{};
            to.sin_family = AF_INET;
            to.sin_port = htons(uint16_t(port));
            inet_pton(AF_INET, OwnAddress().c_str(), &to.sin_addr);
            EXPECT_EQ(connect(Socket, reinterpret_cast<sockaddr*>(&to), sizeof to), 0);
        }
        ~Raw() { close(Socket); }
        void Say(const std::string& text) const {
            EXPECT_EQ(send(Socket, text.data(), text.size(), MSG_NOSIGNAL), ssize_t(text.size()));
        }
        bool HasEnded() { // also collects everything received so far in Heard
            char bytes[4096];
            ssize_t count;
            while ((count = recv(Socket, bytes, sizeof bytes, MSG_DONTWAIT)) > 0) Heard.append(bytes, size_t(count));
            return count == 0 || errno != EAGAIN;
        }
    };

    static constexpr const char* UPGRADE = "Connection: upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
                                           "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n";

    static void Pass(ServerLoop& loop, double seconds) {
        for (double left = seconds; left >= 0; left -= 0.01) {
            while (loop.RunReady() || NetworkThread::RunReady()) {
            }
            Clock::Turn(0.01);
        }
    }
};

// One account sends a hundred slow requests at once while another account plays. Each request takes the server fifty
// times as long as a message from the player.
TEST_F(OverloadTest, SlowRequestsOfOneAccountDoNotDelayOtherPlayers) {
    constexpr int SECONDS = 60;
    ServerLoop loop;
    int answers = 0, frames = 0;
    ASSERT_TRUE(loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<AcceptedSocket> socket) {
        socket->SetAccount("player");
        socket->OnBinary = [&](auto) {
            ++frames;
            Clock::Turn(0.002);
        };
    }));
    auto answer = [&](auto&) {
        return ServerAnswer{.Then = [&] {
            ++answers;
            Clock::Turn(0.1);
            return ServerAnswer{};
        }};
    };
    ASSERT_TRUE(loop.ListenHttp(OwnAddress(), HTTP_PORT, answer, [](auto&) { return "curious"; }));
    auto player = Connect();
    std::deque<Raw> questions;
    for (int i = 0; i < 100; ++i) questions.emplace_back(HTTP_PORT).Say("GET / HTTP/1.1\r\n\r\n");
    for (int i = 0; i < SECONDS * 10; ++i) {
        player->SendBinary(std::vector<uint8_t>(114));
        Pass(loop, 0.1);
        ASSERT_GE(frames, i); // the last frame may still be on its way
    }
    EXPECT_GT(answers, SECONDS / 10);
    EXPECT_LT(answers * 0.1, SECONDS / 10.0);
    player->Close();
    Pass(loop, 1);
}

TEST_F(OverloadTest, SlowsDownAndThenDisconnectsAClientThatSendsTooMuch) {
    ServerLoop loop;
    std::string account = "player";
    std::map<std::string, int> frames, asked;
    bool hasEnded = false;
    ASSERT_TRUE(loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<AcceptedSocket> socket) {
        socket->SetAccount(account);
        socket->OnBinary = [&, account](auto) { ++frames[account]; };
        socket->OnEnd = [&] { hasEnded = true; };
    }));
    ASSERT_TRUE(loop.ListenHttp(
        OwnAddress(), HTTP_PORT,
        [&](auto& request) {
            ++asked[request.Authorization];
            return ServerAnswer{};
        },
        [](auto& header) { return header.Authorization; }));

    // A player whose connection stalls for 15 seconds in every minute
    auto player = Connect();
    Pass(loop, 0.1);
    for (int minute = 0; minute < 5; ++minute) {
        for (int i = 0; i < 150; ++i) player->SendBinary(std::vector<uint8_t>(114));
        Pass(loop, 0);
        EXPECT_EQ(std::exchange(frames["player"], 0), 150);
        for (int i = 0; i < 450; ++i) {
            player->SendBinary(std::vector<uint8_t>(114));
            Pass(loop, 0.1);
        }
        EXPECT_EQ(std::exchange(frames["player"], 0), 450);
    }
    player->Close();
    Pass(loop, 20);
    EXPECT_TRUE(std::exchange(hasEnded, false));

    account = "flood";
    auto flood = Connect();
    Pass(loop, 0.1);
    for (int i = 0; i < 2000; ++i) flood->SendBinary(std::vector<uint8_t>(40));
    Pass(loop, 1);
    EXPECT_LT(frames[account], 700);
    EXPECT_FALSE(hasEnded);
    Pass(loop, 20);
    EXPECT_LT(frames[account], 1500);
    EXPECT_TRUE(hasEnded) << "The flood is still connected after " << frames[account] << " frames";

    account = "pings"; // the WebSocket library answers pings by itself, but they must be limited, too
    Raw pings(SOCKET_PORT);
    pings.Say("GET / HTTP/1.1\r\nHost: x\r\n" + std::string(UPGRADE) + "\r\n");
    Pass(loop, 0.1);
    std::string ping("\x89\x80\0\0\0\0", 6), many;
    for (int i = 0; i < 1000; ++i) many += ping;
    pings.Say(many);
    Pass(loop, 1);
    EXPECT_FALSE(pings.HasEnded());
    pings.Say(many);
    Pass(loop, 1);
    EXPECT_TRUE(pings.HasEnded());

    // An account can't get around its limit by connecting again, or by opening many connections at once. Requests from
    // other players are still answered.
    frames.clear();
    for (int i = 0; i < 20; ++i) {
        flood = Connect();
        Pass(loop, 0.1);
        for (int frame = 0; frame < 10; ++frame) flood->SendBinary(std::vector<uint8_t>(1200));
        Pass(loop, 0.1);
    }
    EXPECT_LT(frames[account], 80); // of 200 frames
    std::deque<Raw> questions;
    for (int i = 0; i < 300; ++i)
        questions.emplace_back(HTTP_PORT).Say("GET / HTTP/1.1\r\nAuthorization: curious\r\n\r\n");
    Raw(HTTP_PORT).Say("GET / HTTP/1.1\r\nAuthorization: player\r\n\r\n");
    Pass(loop, 5);
    EXPECT_LT(asked["curious"], 160);
    EXPECT_EQ(asked["player"], 1);
}

TEST_F(OverloadTest, QuickRequestsOvertakeSlowOnes) {
    ServerLoop loop;
    int others = 0, before = -1;
    ASSERT_TRUE(loop.ListenHttp(OwnAddress(), HTTP_PORT, [&](const ServerRequest& request) -> ServerAnswer {
        if (request.Target == "/quick") return before = others, ServerAnswer{};
        return {.Then = [&] { return ++others, ServerAnswer{}; }};
    }));
    std::deque<Raw> callers;
    for (int i = 0; i < 50; ++i) callers.emplace_back(HTTP_PORT);
    Pass(loop, 0);
    for (Raw& caller : callers)
        caller.Say(&caller == &callers.back() ? "GET /quick HTTP/1.1\r\n\r\n" : "GET / HTTP/1.1\r\n\r\n");
    Pass(loop, 0);
    EXPECT_EQ(others, 49);
    EXPECT_LT(before, 5);
}

TEST_F(OverloadTest, AnAccountWithManyRequestsIsServedAfterOthers) {
    ServerLoop loop;
    std::string turns;
    ASSERT_TRUE(loop.ListenHttp(
        OwnAddress(), HTTP_PORT,
        [&](const ServerRequest& request) -> ServerAnswer {
            return {.Then = [&, who = request.Authorization] { return turns += who, ServerAnswer{}; }};
        },
        [](auto& header) { return header.Authorization; }));
    std::deque<Raw> callers;
    for (char who : std::string("aaaaaaaaaabc"))
        callers.emplace_back(HTTP_PORT).Say("GET / HTTP/1.1\r\nAuthorization: " + std::string(1, who) + "\r\n\r\n");
    Pass(loop, 0);
    EXPECT_EQ(turns, "abcaaaaaaaaa");
}

// Each account at the busy address asks for little, but together they need more time than the server has.
TEST_F(OverloadTest, ABusyAddressDoesNotDelayRequestsFromOthers) {
    ServerLoop loop;
    std::string turns;
    ASSERT_TRUE(loop.ListenHttp(
        OwnAddress(), HTTP_PORT,
        [&](const ServerRequest& request) -> ServerAnswer {
            return {.Then = [&, who = request.Caller.back()] {
                Clock::Turn(0.01);
                return turns += who, ServerAnswer{};
            }};
        },
        [](auto& header) { return header.Authorization; }));
    std::deque<Raw> callers;
    auto ask = [&](const std::string& account, const std::string& address) {
        callers.emplace_back(HTTP_PORT).Say("GET / HTTP/1.1\r\nAuthorization: " + account +
                                            "\r\nX-Forwarded-For: " + address + "\r\n\r\n");
    };
    for (int i = 0; i < 100; ++i) ask("a" + std::to_string(i), "5.5.5.5");
    Pass(loop, 0);
    for (int i = 0; i < 100; ++i) ask("a" + std::to_string(i), "5.5.5.5");
    ask("", "5.5.5.6");
    Pass(loop, 0);
    EXPECT_EQ(turns.size(), 201u);
    EXPECT_LT(turns.find('6'), 120u);
}

TEST_F(OverloadTest, ABusyIpAddressDoesNotDelayWebSocketMessagesFromOthers) {
    // Each letter is a message or request that the server has handled. Messages come from three addresses: a school
    // (s), a crowd with 100 connections (c) and a player (p). Requests come from newcomers at a fourth address (n) and
    // from a pupil at the school's address (b).
    std::string heard;
    ServerLoop loop;
    ASSERT_TRUE(loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<AcceptedSocket> socket) {
        socket->OnBinary = [&](auto frame) {
            // Pretend that handling a message takes time: 2 seconds for one from the school, as long as for all 200
            // from the crowd.
            Clock::Turn(frame[0] == 's' ? 2 : 0.01);
            heard += char(frame[0]);
        };
    }));
    ASSERT_TRUE(loop.ListenHttp(OwnAddress(), HTTP_PORT, [&](auto& request) {
        return ServerAnswer{.Then = [&, who = request.Target[1]] { return heard += who, ServerAnswer{}; }};
    }));
    std::deque<Raw> callers;
    const std::string all = "s" + std::string(100, 'c') + "p";
    for (char who : all)
        callers.emplace_back(SOCKET_PORT)
            .Say("GET / HTTP/1.1\r\nHost: x\r\nX-Forwarded-For: 5.5.5." + std::to_string(who) + "\r\n" + UPGRADE +
                 "\r\n");
    Pass(loop, 0);
    for (size_t i = 0; i < all.size(); ++i) {
        std::string frame = std::string("\x82\x81\0\0\0\0", 6) + all[i];
        callers[i].Say(all[i] == 'p' ? frame : frame + frame);
    }
    std::deque<Raw> newcomers;
    for (int i = 0; i < 9; ++i)
        newcomers.emplace_back(HTTP_PORT).Say("GET /n HTTP/1.1\r\nX-Forwarded-For: 5.5.5.5\r\n\r\n");
    Raw pupil(HTTP_PORT);
    pupil.Say("GET /b HTTP/1.1\r\nX-Forwarded-For: 5.5.5." + std::to_string('s') + "\r\n\r\n");
    Pass(loop, 0);
    EXPECT_EQ(heard.size(), 213u);
    EXPECT_LT(heard.find('b'), 200u);
    EXPECT_LT(heard.find('p'), 10u);
    EXPECT_LT(heard.rfind('n'), 150u);
    EXPECT_LT(heard.rfind('s'), 150u);
}

// The requests come through a proxy on this machine, which adds the client's address to whatever the client has written
// into X-Forwarded-For.
TEST_F(OverloadTest, OneAddressCannotTakeAllConnections) {
    ServerLoop loop;
    ASSERT_TRUE(loop.ListenHttp(OwnAddress(), HTTP_PORT, [](auto&) { return ServerAnswer{.Body = "fish"}; }));
    ASSERT_TRUE(loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [](std::shared_ptr<AcceptedSocket>) {}));
    auto call = [&](int port, const std::string& from, const char* more) {
        auto caller = std::make_unique<Raw>(port);
        caller->Say("GET / HTTP/1.1\r\nHost: x\r\nX-Forwarded-For: " + from + "\r\n" + more + "\r\n");
        Pass(loop, 0);
        caller->HasEnded();
        return caller;
    };
    constexpr const char* BODY = "Content-Length: 9\r\n";
    std::deque<std::unique_ptr<Raw>> silent;
    for (int i = 0; i < 300; ++i)
        silent.push_back(
            call(HTTP_PORT, std::to_string(i) + ".1.1.1, 2001:db8:0:" + std::to_string(i % 100) + "00::1", BODY));
    EXPECT_EQ(std::ranges::count_if(silent, [](auto& one) { return one->HasEnded(); }), 0);
    EXPECT_TRUE(call(HTTP_PORT, "2001:db8::1:1", "")->HasEnded());
    EXPECT_TRUE(call(SOCKET_PORT, "2001:db8::1:1", UPGRADE)->HasEnded());
    EXPECT_TRUE(call(HTTP_PORT, "2001:db8::1, 5.5.5.5", "")->Heard.starts_with("HTTP/1.1 200"));
    EXPECT_TRUE(call(SOCKET_PORT, "5.5.5.5", UPGRADE)->Heard.starts_with("HTTP/1.1 101"));
    std::string endless = "Transfer-Encoding: chunked\r\n\r\n0;" + std::string(100'000, 'x');
    EXPECT_TRUE(call(SOCKET_PORT, "5.5.5.5", endless.c_str())->HasEnded())
        << "The server keeps reading an endless header, which would fill its memory";
    silent.clear();
    Pass(loop, 0.1);
    EXPECT_TRUE(call(HTTP_PORT, "2001:db8::1", "")->Heard.starts_with("HTTP/1.1 200"));
    Raw proxy(HTTP_PORT);
    proxy.Say("HEAD / HTTP/1.1\r\nHost: x\r\n\r\n");
    Pass(loop, 0);
    EXPECT_FALSE(proxy.HasEnded());
    EXPECT_TRUE(proxy.Heard.ends_with("\r\n\r\n")) << "The reply to HEAD has a body: " << proxy.Heard;
}

TEST_F(OverloadTest, DisconnectsAClientThatDoesNotReadWhatTheServerSends) {
    ServerLoop loop;
    std::weak_ptr<AcceptedSocket> there;
    bool hasEnded = false;
    ASSERT_TRUE(loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<AcceptedSocket> socket) {
        there = socket;
        socket->OnEnd = [&] { hasEnded = true; };
    }));
    auto run = [&] { // runs only the server, so that the client doesn't read
        while (loop.RunReady()) {
        }
    };
    auto send = [&](int frames) { // sends frames of 10 KB; returns how many were sent until the connection ended
        int sent = 0;
        for (; sent < frames && !there.expired(); ++sent) {
            there.lock()->SendBinary(std::vector<uint8_t>(10'000));
            run();
        }
        return sent;
    };
    auto deaf = Connect();
    Pass(loop, 0.1);
    int most = send(5000);
    EXPECT_LT(most, 5000);
    EXPECT_TRUE(hasEnded);

    deaf = Connect();
    Pass(loop, 0.1);
    EXPECT_EQ(send(most - 50), most - 50);
    there.lock()->Close(); // the connection ends when the client has read everything, or after a time limit
    run();
    EXPECT_FALSE(there.expired());
    Clock::Turn(11);
    run();
    EXPECT_TRUE(there.expired());
}

TEST_F(OverloadTest, RecoversFromRunningOutOfFileDescriptors) {
    ServerLoop loop;
    ASSERT_TRUE(loop.ListenHttp(OwnAddress(), HTTP_PORT, [](auto&) { return ServerAnswer{}; }));
    // Log a warning while files can still be opened: the sanitizer opens some when code runs for the first time.
    loop.After(0, [] { LogWarning("No more files"); });
    Pass(loop, 0);
    Raw caller(HTTP_PORT);
    caller.Say("GET / HTTP/1.1\r\n\r\n");
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    rlimit none{0, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    Pass(loop, 3); // would never return if the server retried to accept the connection without a pause
    setrlimit(RLIMIT_NOFILE, &files);
    EXPECT_FALSE(caller.HasEnded());
    EXPECT_EQ(caller.Heard, "");
    Pass(loop, 1.1);
    caller.HasEnded();
    EXPECT_TRUE(caller.Heard.starts_with("HTTP/1.1 200")) << "Reply: " << caller.Heard;
}

TEST_F(OverloadTest, OnlyAuthorisedClientsCanSendLargeRequests) {
    ServerLoop loop;
    size_t heard = 0;
    ASSERT_TRUE(loop.ListenHttp(
        OwnAddress(), HTTP_PORT,
        [&](const ServerRequest& request) {
            heard = request.Body.size();
            return ServerAnswer{};
        },
        [](auto&) { return ""; }, [](const ServerRequest& header) { return header.Authorization == "friend"; }));
    auto ask = [&](const std::string& who, const std::string& length, int address = 0) {
        auto caller = std::make_unique<Raw>(HTTP_PORT);
        caller->Say("POST / HTTP/1.1\r\nX-Forwarded-For: 10.0.0." + std::to_string(address) +
                    "\r\nAuthorization: " + who + "\r\n" + length + "\r\n\r\n");
        Pass(loop, 0.1);
        caller->HasEnded();
        return caller;
    };
    EXPECT_TRUE(ask("stranger", "Content-Length: 70000")->Heard.starts_with("HTTP/1.1 413"));
    EXPECT_TRUE(ask("stranger", "Transfer-Encoding: chunked")->Heard.starts_with("HTTP/1.1 413"));
    EXPECT_TRUE(ask("friend", "Content-Length: 17000000")->HasEnded());
    EXPECT_TRUE(ask("friend", "Transfer-Encoding: chunked\r\n\r\n1;" + std::string(200'000, 'x'))->HasEnded());
    std::deque<std::unique_ptr<Raw>> unfinished;
    for (int i = 0; i < 8; ++i) {
        unfinished.push_back(ask("friend", "Content-Length: 70000", i));
        EXPECT_FALSE(unfinished.back()->HasEnded());
        EXPECT_TRUE(ask("friend", "Content-Length: 70000", i)->Heard.starts_with("HTTP/1.1 503"))
            << "An address may send only one large body at a time";
    }
    EXPECT_TRUE(ask("friend", "Content-Length: 70000", 8)->Heard.starts_with("HTTP/1.1 503"));
    unfinished[0]->Say(std::string(70000, 'x'));
    Pass(loop, 0.1);
    EXPECT_EQ(heard, 70000u);
    EXPECT_EQ(ask("friend", "Content-Length: 70000")->Heard, "");
}

}
}
