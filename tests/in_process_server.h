// The real server, its clients and the network between them in one program, on one clock that only the test advances.
// Nothing runs in parallel or waits for real time, so tests run as fast as the machine allows, and give the same result
// however busy it is. Random numbers are the same in each run, too.
#pragma once

#include "engine/clock.h"
#include "engine/device/files.h"
#include "engine/net/network_thread.h"
#include "engine/random.h"
#include "gamedata/signing_key.h"
#include "server/game/profile.h"
#include "server/local_server.h"
#include "tests/own_address.h"
#include "tests/own_folder.h"
#include "tests/seed.h"

#include <ctime>
#include <filesystem>
#include <gtest/gtest.h>
#include <openssl/rand.h>

namespace tidewake {

class InProcessServer {
public:
    // Starts a server with this many simulated players in each room. Only if "teaches" is set do new players get the
    // tutorial.
    explicit InProcessServer(int players = 0, const std::string& address = OwnAddress(), bool teaches = false)
        : _options{.Address = address,
                   .PublicAddress = OwnAddress(),
                   .Folder = Files::DataFolder() + "/server",
                   .Players = players,
                   .Tutorials = teaches} {
        // Start at noon, because at midnight the server gives the next daily reward, which most tests don't expect. The
        // date is always the same, except in long runs, which begin on tomorrow's real date.
        Clock::Hold(std::getenv("TIDEWAKE_LONG") ? (Clock::UtcTicks() / DAY + 1) * DAY + DAY / 2 : A_NOON);
        Random::Global() = _secrets = SeededRandom();
        static const RAND_METHOD known{.bytes = Draw, .pseudorand = Draw};
        RAND_set_rand_method(&known);
        _now = this;
        std::string from = Files::GameDataFolder();
        EXPECT_TRUE(SigningKey::Load(from) && _rules.Load(from) && _tables.Load(from));
        Start();
    }
    ~InProcessServer() {
        Others.clear(); // its functions use objects that the test has already destroyed
        End();
        std::filesystem::remove_all(_options.Folder);
        _now = nullptr;
        Clock::SetRate(1);
    }

    void Start() {
        AtServer there(Ahead);
        std::filesystem::create_directories(_options.Folder);
        _server = std::make_unique<server::LocalServer>(_options, _tables, _rules);
        ASSERT_TRUE(_server->Listen());
    }
    void End() { // without notifying anybody, as if its machine had failed
        {
            AtServer there(Ahead);
            _server.reset();
        }
        Settle();
    }
    double Ahead = 0;      // seconds that the server's clock is ahead of its clients'
    int FramesPerLook = 1; // frames per call of Settle(), which takes as long as running a frame

    // Moves the clock to the server's next midnight plus this many ticks, which may be negative.
    void GoToMidnight(int64_t after) const {
        auto ahead = int64_t(Ahead * TICKS_PER_SECOND);
        Clock::Hold(((Clock::UtcTicks() + ahead) / DAY + 1) * DAY + after - ahead);
    }
    const std::string& Folder() const { return _options.Folder; }

    GameDatabases& Tables() { return _tables; } // the server's; change them before any player joins

    // Changes what a player owns. The player must be offline.
    template<class Change> void ChangePlayer(const std::string& uid, Change change) {
        AtServer there(Ahead);
        server::Store store(Folder() + "/server.db");
        server::ServerData data{store, _tables, _rules};
        server::Profile player(data, uid);
        change(player, _tables);
    }

    // Functions that Settle() calls after the server and the clients, such as RunReady() of a FaultyProxy. Each returns
    // true if it did anything.
    std::vector<std::function<bool()>> Others;
    bool RunReady() {
        AtServer there(Ahead);
        double before = ProcessorSeconds();
        bool goesOn = _server && _server->RunReady();
        Busy += ProcessorSeconds() - before;
        return goesOn;
    }
    double Busy = 0; // seconds of processor time that the server has used

    static void Pass(double seconds) { // advances the clock without running any client's frame
        constexpr double STEP = 1 / 60.0;
        for (double left = seconds; left > STEP / 2; left -= STEP) {
            Clock::Turn(STEP);
            if (++_now->_steps % _now->FramesPerLook == 0) _now->Settle();
        }
    }

private:
    static constexpr int64_t DAY = 86400 * TICKS_PER_SECOND;
    struct AtServer { // while it exists, the clock shows the server's time
        const double Ahead;
        explicit AtServer(double ahead) : Ahead(ahead) { Clock::Turn(Ahead); }
        ~AtServer() { Clock::Turn(-Ahead); }
    };
    static double ProcessorSeconds() {
        timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
    }
    // Makes random ids the same in each run, because the server orders its players by id.
    static int Draw(uint8_t* bytes, int count) {
        std::generate_n(bytes, count, [] { return uint8_t(_secrets.Next()); });
        return 1;
    }
    void Settle() { // handles all messages until nobody has anything left to send
        for (bool goesOn = true; goesOn;) {
            goesOn = NetworkThread::RunReady();
            goesOn |= RunReady();
            for (auto& other : Others) goesOn |= other();
        }
    }

    static inline InProcessServer* _now = nullptr;
    static inline Random _secrets{1};
    int _steps = 0;
    server::Options _options;
    GameDatabases _tables;
    ServerRules _rules;
    std::unique_ptr<server::LocalServer> _server;
};

}
