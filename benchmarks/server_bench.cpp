// Benchmarks of the server. To measure it with many players, complete clients without a screen run in the same program.
// Only the benchmark advances the clock, so no time passes while the clients and the server run.

#include "benchmarks/bench.h"
#include "common/hashing.h"
#include "server/rest/routes.h"
#include "tests/in_process_server.h"
#include "tests/server/sea_test.h"

namespace tidewake::server {
namespace {

constexpr float ROD_TIP = 1.5f; // world units from the boat, both ahead and up

// A player who casts, waits for a bite, reels in and rests, again and again.
struct Fisher : Angler {
    // In seconds on the clock: when the player sends the next message, and when the current action began.
    double Next = 0, Since = 0;
    enum { Rest, Wait, Reel } Doing = Rest;
    Vec2 Line; // from the rod's tip to the hook
    uint16_t Sequence = 0;
    float X = 0;

    void Act(double now) {
        if (!Hook || now < Next) return;
        Next = std::max(Next + 0.1, now - 0.1);
        double passed = now - Since;
        if (Doing == Rest && passed > 4) {
            NetworkMessageLineCast cast;
            cast.SenderEntityID = Boat;
            Say(cast);
            Line = {4, -ROD_TIP};
            Fish = 0;
            Go(Wait, now);
        } else if (Doing == Wait) {
            Line.Y = std::max(-6.5f, Line.Y - 0.1f);
            if (Fish || passed > 20) Go(Reel, now);
        } else if (Doing == Reel) {
            constexpr float STEP = 0.2f; // world units that the player reels in between two messages
            Line = Line.Normalized() * std::max(0.f, Line.Length() - STEP);
            if (Line.Length() == 0) {
                NetworkMessageHookCollected collected;
                collected.HookEntityID = Hook;
                collected.HookedEntityID = Fish;
                Say(collected);
                Go(Rest, now);
            }
        }
        NetworkMessageSyncEntities states;
        Vec2 hook = Vec2{X + ROD_TIP, ROD_TIP} + Line;
        states.States = {{Boat, ++Sequence, {X, 0}, 0}, {Hook, Sequence, hook, 0}};
        if (Doing == Reel && Fish) states.States.push_back({Fish, Sequence, hook, 0});
        Say(states);
        Say(NetworkMessageClientCameraInfo{.ViewWidth = 14, .CameraX = X});
    }
    void Go(decltype(Doing) next, double now) {
        Doing = next;
        Since = now;
    }
};

// How many players one core can serve if 99 of 100 ticks must be ready in time. The figure is extrapolated from a run
// with PLAYERS players.
const Bench PLAYERS("server/players-a-core", "players", [] {
    constexpr int PLAYERS = 400, SECONDS = 30;
    constexpr double FRAME = 1 / 60.0, TICK = 0.1;
    LogCapture log;
    InProcessServer server;
    Scene scene;
    std::vector<std::unique_ptr<Fisher>> fishers;
    auto pass = [&] {
        for (auto& fisher : fishers) fisher->Act(Clock::Seconds());
        scene.RunFrame(FRAME);
        InProcessServer::Pass(FRAME);
    };
    while (fishers.size() < PLAYERS) {
        Fisher& fisher = *fishers.emplace_back(std::make_unique<Fisher>());
        fisher.Player = &NewChild<HeadlessClient>(scene.Root()).Setup(OwnAddress(), "Ann", [](auto&) {});
        fisher.Player->HeardEvent.Join(fisher, &Angler::Hear);
        fisher.Player->HeardEvent.Join(fisher, [&fisher](const NetworkMessage& message) {
            if (auto* boat = message.As<NetworkMessageEntitySpawn>(); boat && boat->EntityId == fisher.Boat)
                fisher.X = boat->Position.X;
        });
        for (int frame = 0; frame < 600 && !fisher.Hook; ++frame) pass();
        if (!fisher.Hook) return 0.0; // a player could not join
        fisher.Since = Clock::Seconds() - double(fishers.size() % 40) / 10;
    }
    std::vector<double> ticks;
    for (int tick = 0; tick < SECONDS / TICK; ++tick) {
        double before = server.Busy;
        for (int frame = 0; frame < 6; ++frame) pass();
        ticks.push_back(server.Busy - before);
    }
    std::ranges::sort(ticks);
    return PLAYERS * TICK / ticks[ticks.size() * 99 / 100];
});

// The time to read a leaderboard for its last player, whose rank has to be found among many.
const Bench BOARD("server/board-read-ms", "ms", [] {
    constexpr int SCORES = 200'000;
    LogCapture log;
    std::string folder = Files::DataFolder() + "/boards";
    std::filesystem::create_directories(folder);
    double seconds = 0;
    {
        Store store(folder + "/server.db");
        ServerLoop loop;
        GameDatabases tables;
        ServerRules rules{.BoardNames = 50};
        DiskSync diskSync(loop, store, folder + "/server.db");
        GameServer game(loop, diskSync, {store, tables, rules}, 0);
        Backend backend{store, tables, rules, game, folder, 8090, ""};
        Router router(store);
        AddLeaderboards(router, backend);
        store.InTransaction([&] {
            for (int i = 0; i < SCORES; ++i)
                store.Change("INSERT INTO scores (board, uid, score) VALUES ('board', ?, ?)",
                             {"player" + std::to_string(i), i % 1000 + 1});
            store.Change("INSERT INTO scores (board, uid, score) VALUES ('board', 'ann', 0)");
        });
        ServerRequest request{"GET", "/ranking/leaderboards/board/ann", "",
                              "Basic " + Hashing::Base64("ann:" + router.NewSession("ann", "game")), ""};
        seconds = SecondsOf([&] {
            if (router.Answer(request).Status != 200) std::abort();
        });
    }
    std::filesystem::remove_all(folder);
    return seconds * 1e3;
});

}
}
