// A complete client with the real server. Its graphics calls do nothing.

#include "benchmarks/bench.h"
#include "tests/empty_graphics.h"

#include "app/session/entities/entity_manager.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "gamedata/game_databases.h"
#include "protocol/entity_messages.h"
#include "protocol/fishing_messages.h"
#include "tests/game/scripted_player.h"

#include <atomic>
#include <chrono>

static std::atomic<size_t> allocations = 0;

void* operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace tidewake {
namespace {

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// A room with rain, eight boats whose players are fishing, and many extra fish. The extra fish move ten times per
// second, as if the server had sent their positions.
class FullRoom {
public:
    explicit FullRoom(int fish) {
        _player.SignInAsGuest();
        _player.Wait(3);
        GameContext& game = *_player.Game();
        game.World().EnvironmentManager().SetMeteoStatus(MeteoStatus::Rain);
        auto& species = game.Databases().FishDB().GetConfigs();
        int there = int(game.EntityManager().GetEntitiesByType<FishEntity>().size());
        for (int i = there; i < fish; ++i) {
            NetworkMessageFishSpawn spawn;
            spawn.EntityId = FIRST + uint32_t(i);
            spawn.Type = species[size_t(i) % 12].HashedId();
            spawn.ScaleFactor = 1.2f;
            spawn.Position = Place(i);
            spawn.HP = 10;
            game.EntityManager().FishSpawn(spawn);
            _own.push_back(i);
        }
        for (int i = 0; i < 120; ++i) Frame();
    }

    double Measure(const std::function<double()>& figure) { // returns by how much the figure grows per frame
        constexpr int FRAMES = 600;
        double before = figure();
        for (int i = 0; i < FRAMES; ++i) Frame();
        return (figure() - before) / FRAMES;
    }

private:
    static constexpr uint32_t FIRST = 1'000'000;

    Vec2 Place(int i) const {
        float turn = float(_tick) * 0.02f + float(i);
        return {std::sin(turn) * 4 + float(i % 30) - 15, -1.5f - float(i % 8)};
    }
    void Frame() {
        if (++_frame % 6 == 0) {
            ++_tick;
            NetworkMessageSyncEntities states;
            for (int i : _own) states.States.push_back({FIRST + uint32_t(i), _tick, Place(i), 0});
            _player.Game()->EntityManager().SyncEntities(states);
        }
        _player.TestScene().RunFrame(1 / 60.0);
    }

    server::ServerProcess _server{OwnAddress(), {"--players", "7"}};
    Window& _window = EmptyWindow();
    ScriptedPlayer _player;
    std::vector<int> _own;
    int _frame = 0;
    uint16_t _tick = 0;
};

double FrameMilliseconds(int fish) {
    LogCapture log;
    return FullRoom(fish).Measure([] { return Now() * 1e3; });
}
double FrameAllocations(int fish) {
    LogCapture log;
    return FullRoom(fish).Measure([] { return double(allocations.load()); });
}

const Bench FRAME("game/frame-ms", "ms", [] { return FrameMilliseconds(60); });
const Bench FRAME_4("game/frame-ms-240-fish", "ms", [] { return FrameMilliseconds(240); });
const Bench ALLOCATIONS("game/frame-allocations", "allocations", [] { return FrameAllocations(60); });
const Bench ALLOCATIONS_4("game/frame-allocations-240-fish", "allocations", [] { return FrameAllocations(240); });

const Bench MEMORY("game/memory-mb", "MB", [] {
    LogCapture log;
    FullRoom room(60);
    return ResidentMegabytes();
});

// The time from the start of the game until a returning player is in a room. The servers are already running. Frames
// follow each other without pauses, so that fades take almost no time.
const Bench START("app/start-to-room-ms", "ms", [] {
    LogCapture log;
    server::ServerProcess server;
    EmptyWindow();
    ScriptedPlayer player;
    player.SignInAsGuest();
    double best = INFINITY;
    for (int round = 0; round < 5; ++round) {
        player.End();
        double start = Now();
        player.Begin();
        while (!player.IsInRoom()) player.TestScene().RunFrame(1 / 60.0);
        player.TestScene().RunFrame(1 / 60.0);
        best = std::min(best, Now() - start);
    }
    return best * 1e3;
});

const Bench STEADY("app/frame-allocations", "allocations", [] {
    LogCapture log;
    server::ServerProcess server;
    EmptyWindow();
    ScriptedPlayer player;
    player.SignInAsGuest();
    player.Wait(2);
    size_t before = allocations;
    constexpr int FRAMES = 300;
    for (int i = 0; i < FRAMES; ++i) player.TestScene().RunFrame(1 / 60.0);
    return double(allocations - before) / FRAMES;
});

}
}
