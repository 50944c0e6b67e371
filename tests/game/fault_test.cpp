// Whatever goes wrong between client and servers: the player ends in a room, or reads one message with one button that
// leads on.

#include "engine/net/server_loop.h"
#include "protocol/web_socket_client.h"
#include "tests/game/scripted_player.h"
#include "tests/server/faulty_line.h"

namespace tidewake {
namespace {

// The addresses of the real server; OwnAddress() is what clients call.
std::string Behind() { return "127.250" + OwnAddress().substr(OwnAddress().find('.', 4)); }

// Passes requests on to the backend, but refuses some targets.
class Gate {
public:
    Gate() {
        EXPECT_TRUE(_loop.ListenHttp(OwnAddress(), 8080, [this](const ServerRequest& asked) -> ServerAnswer {
            while (Status < 0 && asked.Target.starts_with("/user/login"))
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            if (int status = Status; status && asked.Target.starts_with("/user/login"))
                return {status, "https://shop.example/tidewake"};
            HttpRequest request(asked.Method, "http://" + Behind() + ":8080" + asked.Target);
            if (!asked.Authorization.empty()) request.AddHeader("Authorization", asked.Authorization);
            if (!asked.Body.empty()) request.SetBody(asked.Body);
            request.Send();
            while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return {request.Response().Status, request.Response().Body.value_or("")};
        }));
        _thread = std::thread([this] { _loop.Run(); });
    }
    ~Gate() {
        _loop.Stop();
        _thread.join();
    }
    std::atomic<int> Status = 0; // of the next logins; 0: as the backend says, below: no answer

private:
    ServerLoop _loop;
    std::thread _thread;
};

struct FaultTest : testing::Test {
    LogCapture Log;
    server::ServerProcess Server{Behind(), {"--players", "0", "--speed", "4"}};
    Gate Rest;
    FaultyLine Sea{OwnAddress(), Behind(), 8090};
    ScriptedPlayer Player;

    FaultTest() { Clock::SetRate(4); }
    ~FaultTest() override { Clock::SetRate(1); }

    bool IsAtSea() {
        auto* client = Player.Stage().Root().GetBelow<ClientContext>();
        return client && client->GameContext() && client->IsConnected();
    }
    std::vector<OrvelButton*> Buttons() { // of messages, not of the game below them
        std::vector<OrvelButton*> seen;
        GameContext* game = Player.Game();
        Player.Stage().Root().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (button.IsVisible() && button.Label() && !(game && button.Object().IsBelow(game->Object())))
                seen.push_back(&button);
        });
        return seen;
    }
    void Pass(double seconds) { // on the server's clock too, however slow the frames are
        for (double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) Player.Frame();
    }
    // Taps whatever message comes, until the player is at sea.
    bool GetsBack(double seconds = 90) {
        double end = Clock::Seconds() + seconds;
        while (Clock::Seconds() < end) {
            if (Player.WaitFor([&] { return IsAtSea() || !Buttons().empty(); }, 10) && IsAtSea()) return true;
            Player.Wait(0.5); // until it is laid out
            auto buttons = Buttons();
            if (buttons.empty()) continue;
            EXPECT_EQ(buttons.size(), 1u);
            Player.Tap(buttons[0]->GetScreenPosition());
        }
        return false;
    }
};

TEST_F(FaultTest, AfterAServersDeathABadLineAndALongPause) {
    ASSERT_TRUE(Player.SignInAsGuest());
    Server.End(SIGKILL);
    EXPECT_TRUE(Player.WaitFor([&] { return !IsAtSea(); }));
    Player.Wait(5);
    Server.Start();
    EXPECT_TRUE(GetsBack()) << Log.Text();

    uint64_t same = Player.Game()->ClientId();
    Sea.Hold(true);
    Pass(5);
    Sea.Hold(false);
    Pass(2);
    EXPECT_TRUE(IsAtSea() && Player.Game()->ClientId() == same); // five seconds are nothing
    Sea.Hold(true);
    Pass(60);
    Sea.Hold(false);
    EXPECT_TRUE(GetsBack()) << Log.Text();

    Player.Stage().SetPaused(true);
    std::this_thread::sleep_for(std::chrono::seconds(60 / 4));
    Player.Stage().SetPaused(false);
    Player.Wait(1);
    EXPECT_TRUE(GetsBack()) << Log.Text();

    // Two ways at once, one of them to nowhere
    Player.Game()->ConnectToGameStage("gameStageAdventure1");
    Player.Game()->ConnectToRoom("nowhere");
    Player.Wait(3);
    EXPECT_TRUE(GetsBack()) << Log.Text();
}

TEST_F(FaultTest, ARefusedLoginSaysSoAndLeadsOn) {
    ASSERT_TRUE(Player.SignInAsGuest());
    for (int status : {401, 403, 500, -1}) {
        Rest.Status = status;
        Player.StartAgain();
        ASSERT_TRUE(Player.WaitFor([&] { return !Buttons().empty(); })) << status << Log.Text();
        EXPECT_EQ(Buttons().size(), 1u) << status;
        Rest.Status = 0;
        if (status == 403) continue; // a newer version is wanted: its button leads to the shop
        EXPECT_TRUE(GetsBack()) << status << Log.Text();
    }
    for (const char* link : {"tidewake://", "://%%%", "http://x/?join=../../server.db&amp;&&=", "\xff\xfe"}) {
        setenv("TIDEWAKE_LINK", link, 1);
        Player.StartAgain();
        EXPECT_TRUE(GetsBack()) << link << Log.Text();
    }
    unsetenv("TIDEWAKE_LINK");
}

}
}
