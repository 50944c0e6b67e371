// Real sockets on this process's own loopback address.

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/net/http_client.h"
#include "engine/net/server_loop.h"
#include "engine/net/web_socket.h"
#include "engine/scene.h"
#include "tests/own_address.h"

#include <gtest/gtest.h>
#include <thread>

namespace tidewake {
namespace {

constexpr int HTTP_PORT = 18080, SOCKET_PORT = 18090;

// A server that runs beside the test.
struct Beside {
    ServerLoop Loop;
    std::thread Thread;
    void Run() {
        Thread = std::thread([this] { Loop.Run(); });
    }
    ~Beside() {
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

TEST(HttpTest, AnswersAreReadAndFailuresReported) {
    Beside server;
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
        wrong("GET", "file:///etc/passwd");
    for (HttpRequest* request : {&empty, &refused, &wrong}) request->Send();
    ASSERT_TRUE(WaitFor([&] { return put.IsDone() && empty.IsDone() && refused.IsDone() && wrong.IsDone(); }));
    EXPECT_EQ(put.Response().Status, 201);
    EXPECT_EQ(put.Response().Body, "/a?b=1|body|Basic x");
    EXPECT_EQ(*put.Response().Header("content-type"), "application/json");
    EXPECT_EQ(empty.Response().Status, 204);
    EXPECT_FALSE(empty.Response().Body);
    EXPECT_TRUE(refused.Response().NetworkError && !refused.Response().ErrorText.empty() &&
                refused.Response().Status == 0);
    EXPECT_TRUE(wrong.Response().NetworkError);
    EXPECT_EQ(PercentEncode("R1?x/ä-_.~"), "R1%3Fx%2F%C3%A4-_.~");
}

TEST(HttpTest, ASilentServerIsLeftBehind) {
    Beside server; // accepts, but never answers: its loop does not run
    ASSERT_TRUE(server.Loop.ListenHttp(OwnAddress(), HTTP_PORT, [](const ServerRequest&) { return ServerAnswer{}; }));
    auto request =
        std::make_unique<HttpRequest>("GET", "http://" + OwnAddress() + ":" + std::to_string(HTTP_PORT) + "/");
    request->Send();
    EXPECT_FALSE(WaitFor([&] { return request->IsDone(); }, 0.1));
    request.reset(); // ends without a word
}

class Holder : public Component {};

struct SocketTest : testing::Test {
    Scene Stage;
    Holder& Owner = NewChild<Holder>(Stage.Root());
    std::mutex Lock;
    std::string Notes;

    void Note(const std::string& text) {
        std::lock_guard lock(Lock);
        Notes += text + " ";
    }
    std::shared_ptr<WebSocket> Connect() {
        return WebSocket::Connect(
            "ws://" + OwnAddress() + ":" + std::to_string(SOCKET_PORT) + "/", Owner,
            {[this] { Note("open"); },
             [this](std::span<const uint8_t> frame) { Note("binary" + std::to_string(frame.size())); },
             [this](uint16_t code, const std::string& reason) { Note("close" + std::to_string(code) + reason); },
             [this](const std::string&) { Note("error"); }});
    }
    bool Becomes(const std::string& notes) {
        return WaitFor([&] {
            Stage.RunFrame(1 / 60.0);
            std::lock_guard lock(Lock);
            return Notes == notes;
        });
    }
};

TEST_F(SocketTest, FramesGoBothWaysAndTheEndIsToldOnce) {
    Beside server;
    server.Loop.ListenWebSocket(OwnAddress(), SOCKET_PORT, [&](std::shared_ptr<ServerSocket> socket) {
        socket->OnText = [this, socket = std::weak_ptr(socket)](std::string_view text) {
            Note("text:" + std::string(text));
            socket.lock()->SendBinary(std::vector<uint8_t>(1000));
        };
        socket->OnBinary = [socket = std::weak_ptr(socket)](std::span<const uint8_t>) {
            socket.lock()->Close(4001, "bye");
        };
        socket->OnEnd = [this] { Note("end"); };
    });
    server.Run();
    auto socket = Connect();
    EXPECT_TRUE(Becomes("open "));
    socket->SendText("token");
    EXPECT_TRUE(Becomes("open text:token binary1000 "));
    socket->SendBinary({1, 2, 3});
    EXPECT_TRUE(Becomes("open text:token binary1000 close4001bye "));
    EXPECT_FALSE(socket->IsOpen());

    Notes.clear();
    socket = Connect();
    EXPECT_TRUE(Becomes("open "));
    socket->Close(); // what ends by our own hand is not reported here, only over there
    EXPECT_TRUE(Becomes("open end "));
}

TEST_F(SocketTest, NobodyThereIsAnError) {
    auto socket = Connect();
    EXPECT_TRUE(Becomes("error "));
    EXPECT_FALSE(socket->IsOpen());
}

}
}
