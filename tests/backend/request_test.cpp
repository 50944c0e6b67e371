#include "tests/backend/backend_fixture.h"

#include "engine/clock.h"

#include <arpa/inet.h>
#include <regex>
#include <sys/socket.h>

namespace tidewake {
namespace {

// Sends the same bytes in reply to every request and closes the connection. Without any bytes, it never replies.
class RawServer {
public:
    explicit RawServer(std::string bytes) : _bytes(std::move(bytes)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(PORT)};
        inet_pton(AF_INET, OwnAddress().c_str(), &address.sin_addr);
        int yes = 1;
        setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        EXPECT_EQ(bind(_listener, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        listen(_listener, 8);
        _thread = std::thread([this] {
            for (int client; (client = accept(_listener, nullptr, nullptr)) >= 0;) {
                char request[4096];
                if (_bytes.empty()) {
                    while (read(client, request, sizeof request) > 0) {
                    }
                } else if (read(client, request, sizeof request) > 0) {
                    EXPECT_EQ(write(client, _bytes.data(), _bytes.size()), ssize_t(_bytes.size()));
                }
                close(client);
            }
        });
    }
    ~RawServer() {
        shutdown(_listener, SHUT_RDWR);
        _thread.join();
        close(_listener);
    }
    static constexpr int PORT = 18081;

private:
    std::string _bytes;
    int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread _thread;
};

struct RequestTest : BackendTest {
    std::shared_ptr<BackendRequest> Ask(const std::string& url, std::vector<int> expected = {200}) {
        int callbacks = 0;
        auto request = BackendRequest::DoRequest(
            *Context.Manager, {.Url = url, .Expected = expected, .Priority = RequestPriority::Blocking},
            [&](BackendRequest&) { ++callbacks; });
        EXPECT_EQ(callbacks, 0) << "The callback was called before DoRequest returned";
        EXPECT_FALSE(request->IsError());
        EXPECT_EQ(Context.Manager->GetLiveRequestCount(RequestPriority::Blocking), 1);
        EXPECT_TRUE(Until([&] { return callbacks > 0; }));
        EXPECT_EQ(callbacks, 1);
        EXPECT_EQ(Context.Manager->GetLiveRequestCount(RequestPriority::Blocking), 0);
        return request;
    }
    std::string Raw() { return "http://" + OwnAddress() + ":" + std::to_string(RawServer::PORT) + "/"; }
};

TEST_F(RequestTest, ARequestWithoutTheExpectedResponseReportsAnError) {
    Context.Events().BackendStatusChangedEvent.Join(
        Context, [this](OnlineStatus status) { Context.Note(status == OnlineStatus::Online ? "online" : "offline"); });
    std::string base = BackendManager::BaseURL(OwnAddress(), "any");

    AnswerWith(500, "why");
    auto request = Ask(base);
    EXPECT_TRUE(request->IsError());
    EXPECT_EQ(request->GetErrorMessage(), "Unexpected status code: 500");
    EXPECT_EQ(request->GetResponse(), "why");
    EXPECT_FALSE(Ask(base, {200, 500})->IsError());
    EXPECT_TRUE(Ask(base, {})->IsError());
    EXPECT_EQ(std::exchange(Context.Notes, ""), "online ");

    request = Ask(Raw()); // no server is running at this address
    EXPECT_TRUE(request->IsError() && request->IsOfflineStatusCode());
    EXPECT_EQ(request->GetStatusCode(), 0);
    EXPECT_EQ(std::exchange(Context.Notes, ""), "offline ");
    for (const char* bytes : {"\x16\x03\x01garbage\r\n\r\n", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\ncut",
                              "HTTP/1.1 200 OK\r\nContent-Length: -1\r\n\r\n"}) {
        RawServer server(bytes);
        EXPECT_TRUE(Ask(Raw())->IsError()) << "An invalid response counts as a success: " << bytes;
    }
    EXPECT_EQ(Context.Notes, "");
    AnswerWith(200);
    EXPECT_FALSE(Ask(base)->IsError());
    EXPECT_EQ(Context.Notes, "online ");
}

TEST_F(RequestTest, TimesOutAfterFiveSeconds) {
    Clock::SetRate(4);
    RawServer server("");
    double start = Clock::Seconds();
    auto request = Ask(Raw());
    EXPECT_NEAR(Clock::Seconds() - start, 5, 1);
    EXPECT_EQ(request->GetErrorMessage(), "Request Timeout (-1)");
    EXPECT_EQ(Context.Manager->Status(), OnlineStatus::Offline);
    Clock::SetRate(1);
}

TEST_F(RequestTest, ARequestDoesNotCallBackIfItsCallerOrTheBackendManagerIsDestroyed) {
    struct PingAPI : BackendAPI {
        using BackendAPI::BackendAPI;
        using BackendAPI::Send;
        std::string_view GetModuleName() const override { return "proto"; }
    } api(*Context.Manager);
    auto& asker = NewChild<TestContext>(TestScene.Root());
    api.Send({.Path = "/ping"}, asker.Noting<const BackendRequest&>("failed"),
             [&](const BackendRequest&) { return false; });
    asker.Object().Destroy();
    api.Send({.Path = "/ping"}, Context.Noting<const BackendRequest&>("unreadable"),
             [](const BackendRequest&) { return false; });
    EXPECT_EQ(TakeNotes(), "unreadable ");

    api.Send({.Path = "/ping"}, Context.Noting<const BackendRequest&>("failed"),
             [&](const BackendRequest&) { return false; });
    Context.Manager->Object().Destroy();
    LogCapture log;
    auto request =
        BackendRequest::DoRequest(Context.Manager, {.Url = api.URL("/ping")}, [](BackendRequest&) { FAIL(); });
    EXPECT_TRUE(request->IsError());
    EXPECT_EQ(request->GetErrorMessage(), "Invalid Context (-1)");
    EXPECT_TRUE(log.Has("Backend error : Tried to send a request with an invalid context!"));
    EXPECT_FALSE(Until([&] { return !Context.Notes.empty(); }, 0.2));
}

TEST(BaseUrlTest, HttpsIsUsedOnlyForServersOutsideTheLocalNetwork) {
    const char* table[][3] = {
        {"10.0.0.5", "user", "http://10.0.0.5:8080/user"},
        {"172.20.10.2", "user", "http://172.20.10.2:8080/user"},
        {"localhost", "static", "http://localhost:8080/static"},
        {"100.64.0.1", "token", "http://100.64.0.1:8080/token"},
        {"play.example", "mailbox", "https://1x0x0-dot-play.example/mailbox"},
        {"100fish.example", "user", "https://1x0x0-dot-100fish.example/user"},
    };
    const std::regex version("[0-9]+x[0-9]+x[0-9]+");
    for (auto& [address, service, url] : table)
        EXPECT_EQ(std::regex_replace(BackendManager::BaseURL(address, service), version, "1x0x0"), url);
}
}
}
