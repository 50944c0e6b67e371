// Tests WebSocketClient with a server on a real socket.

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/net/server_loop.h"
#include "engine/scene.h"
#include "protocol/chat_messages.h"
#include "protocol/entity_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"
#include "protocol/wire_table.h"
#include "tests/own_address.h"

#include <gtest/gtest.h>
#include <thread>

namespace tidewake {
namespace {

struct TransportTest : testing::Test {
    // Called on the server's thread for each frame that the client sends.
    std::function<void(AcceptedSocket& server, const std::string& frame)> Answer = [](auto&, auto&) {};
    std::string Address = OwnAddress();
    int Port = 0;
    std::atomic<bool> HasEnded = false;

    LogCapture Log;
    Scene TestScene;
    WebSocketClient& Client = NewChild<WebSocketClient>(TestScene.Root());

    void SetUp() override {
        Client.MessageReceivedEvent.Join(Client, [this](const NetworkMessage& message) {
            Note("client:" + std::string(message.TypeName()));
            if (auto* disconnect = message.As<NetworkMessageClientDisconnect>()) Client.Disconnect(disconnect->Reason);
            if (message.As<NetworkMessageClientQuit>()) throw std::runtime_error("no such client");
        });
    }
    ~TransportTest() override {
        _loop.Stop();
        if (_thread.joinable()) _thread.join();
    }

    // Each test needs its own port, because tests run in parallel.
    void Serve(int port) {
        Port = port;
        ASSERT_TRUE(_loop.ListenWebSocket(Address, port, [this](std::shared_ptr<AcceptedSocket> socket) {
            _socket = socket;
            socket->OnText = [this](std::string_view text) {
                Hear(text == _token.ToString() ? "token" : std::string(text));
            };
            socket->OnBinary = [this](std::span<const uint8_t> frame) {
                std::string types; // one letter for each message
                ByteReader reader(frame);
                for (uint8_t type; (type = reader.ReadByte()) != 255; reader.ReadBody())
                    types += type == 135 ? 'R' : type == 132 ? 'C' : '?';
                Hear(types + std::to_string(frame.size()));
            };
            socket->OnEnd = [this] { HasEnded = true; };
        }));
        _thread = std::thread([this] { _loop.Run(); });
    }

    void Connect() {
        TokenServerResponse data{.ClientID = (1ull << 53) + 1,
                                 .URL = "ws://" + Address + ":" + std::to_string(Port) + "/"};
        _token = {data.ToString(), "hash"};
        Client.Setup(_token, [this](const std::string& text, DisconnectReason reason) {
            Note(text + std::to_string(int(reason)));
        });
    }

    bool WaitForNotes(const std::string& notes, const std::function<bool()>& also = [] { return true; }) {
        for (double end = Clock::Seconds() + 5; Clock::Seconds() < end;) {
            TestScene.RunFrame(1 / 60.0);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            std::lock_guard lock(_lock);
            if (_notes == notes && also()) return true;
        }
        ADD_FAILURE() << "Expected: " << notes << "\nReceived: " << _notes << "\nLog:\n" << Log.Text();
        return false;
    }

    void Note(const std::string& text) {
        std::lock_guard lock(_lock);
        _notes += text + " ";
    }

private:
    void Hear(const std::string& frame) {
        Note("server:" + frame);
        Answer(*_socket, frame);
    }

    ServerLoop _loop;
    std::thread _thread;
    std::shared_ptr<AcceptedSocket> _socket;
    SecureTokenServerResponse _token;
    std::mutex _lock;
    std::string _notes; // from client and server, in order
};

TEST_F(TransportTest, HandlesAWholeSessionFromTheTokenToTheDisconnect) {
    Answer = [](AcceptedSocket& server, const std::string& frame) {
        if (frame != "CC663") return; // the last packet from the client: two chat messages, 663 bytes
        ByteWriter packet;
        WriteTable(packet, [](auto& b) { return wire::CreateMessageClientQuit(b, 1); });
        WriteTable(packet, [](auto& b) { return wire::CreateMessageEntityDespawn(b, 1); });
        WriteTable(packet, [](auto& b) { return wire::CreateMessageClientDisconnect(b, 1); });
        server.SendBinary(packet.Take()); // without an end byte; the client still handles the messages
    };
    Serve(18191);
    Connect();
    EXPECT_EQ(Client.GetClientId(), (1ull << 53) + 1);
    Client.Send(NetworkMessageClientRegister{.ClientId = Client.GetClientId()});
    Client.Send(NetworkMessageChatMessage{.Message = std::string(2000, 'x')}); // too big for any packet
    for (int i = 0; i < 5; ++i) Client.Send(NetworkMessageChatMessage{.Message = std::string(300, 'x')});
    EXPECT_TRUE(WaitForNotes("server:token server:R28 server:CCC994 server:CC663 "
                             "client:ClientQuit client:EntityDespawn client:ClientDisconnect Disconnect1 ",
                             [&] { return Log.Has("Something went wrong in packet receiving thread: "); }));
    EXPECT_TRUE(Client.IsClosed());
    EXPECT_TRUE(Log.Has("Message dropped because it is too big"));
    EXPECT_TRUE(Log.Has("A handler of ClientQuit failed: no such client"));
    EXPECT_EQ(Log.Count(LogLevel::Error), 3);
}

TEST_F(TransportTest, ReportsOnceThatTheServerClosedTheConnection) {
    Answer = [](AcceptedSocket& server, auto&) { server.Close(); };
    Serve(18192);
    Connect();
    EXPECT_TRUE(WaitForNotes("server:token Disconnect12 "));
}

TEST_F(TransportTest, AMissingServerOrInvalidAddressIsReportedInALaterFrameNotDuringSetup) {
    Port = 18193;
    Connect();
    EXPECT_TRUE(WaitForNotes("Disconnect11 "));

    auto& other = NewChild<WebSocketClient>(TestScene.Root());
    other.Setup({"{", "hash"}, [this](auto&, DisconnectReason reason) { Note("other" + std::to_string(int(reason))); });
    Note("set-up");
    EXPECT_TRUE(WaitForNotes("Disconnect11 set-up other11 "));
}

TEST_F(TransportTest, ADestroyedClientClosesTheConnectionWithoutACallback) {
    Serve(18194);
    Connect();
    EXPECT_TRUE(WaitForNotes("server:token "));
    EXPECT_TRUE(Client.IsConnected());
    Client.Object().Destroy();
    EXPECT_TRUE(WaitForNotes("server:token ", [this] { return bool(HasEnded); }));
}

double seconds = 0;

TEST(StatsTest, AverageTrafficPerSecondDoesNotCountTheCurrentSecond) {
    seconds = 5;
    TimedStatsBuffer stats(10, [] { return seconds; });
    stats.Accumulate(1);
    seconds = 5.5;
    EXPECT_TRUE(std::isnan(stats.Average()));
    stats.Accumulate(2);
    seconds = 6.5;
    EXPECT_EQ(stats.Average(), 3);
    for (; seconds < 25; seconds += 0.5) stats.Accumulate(2048); // twice per second, so 4096 per second
    EXPECT_EQ(stats.Average(), 4096);
    seconds = 26;
    stats.Accumulate(0);
    seconds = 27;
    EXPECT_FLOAT_EQ(stats.Average(), 4096 * 8 / 9.f); // the average includes one second without traffic
}

}
}
