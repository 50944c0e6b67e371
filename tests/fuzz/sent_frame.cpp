// A game room must survive whatever a player sends.

#include "engine/device/files.h"
#include "gamedata/signing_key.h"
#include "server/game/room.h"
#include "tests/fuzz/silence.h"

using namespace tidewake;
using namespace tidewake::server;

namespace {

struct TestServer {
    class Store Kept{":memory:"};
    GameDatabases Tables;
    ServerRules Rules;
    ServerData Data{Kept, Tables, Rules};
    std::unique_ptr<Room> TestRoom;

    TestServer() {
        const std::string& folder = Files::GameDataFolder();
        if (!SigningKey::Load(folder) || !Rules.Load(folder) || !Tables.Load(folder)) __builtin_trap();
        TestRoom = std::make_unique<Room>("room", *Tables.GameStageDB().GetFirstAdventureGameStage(), Data);
        for (uint64_t id : {1, 2}) Arrive(id);
    }
    void Arrive(uint64_t id) {
        auto client = std::make_unique<Client>(Data, TestRoom->Stage(), std::to_string(id));
        client->Id = id;
        client->Send = [](std::vector<uint8_t>) {};
        client->End = [](DisconnectReason) {};
        TestRoom->Join(std::move(client));
    }
};

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    SetLogHandler(silence);
    static TestServer server;
    server.TestRoom->Receive(1, {data, size});
    server.TestRoom->Tick();
    if (server.TestRoom->Clients().size() < 2) server.Arrive(1); // client 1 has left
    return 0;
}
