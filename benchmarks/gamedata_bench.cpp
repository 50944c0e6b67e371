#include "benchmarks/bench.h"
#include "engine/device/files.h"
#include "gamedata/game_databases.h"
#include "gamedata/signing_key.h"

#include <stdexcept>

namespace tidewake {
namespace {

// Checking, unpacking and indexing the whole document, texts of all languages included.
const Bench LOAD("gamedata/load-ms", "ms", [] {
    std::string folder = Files::GameDataFolder();
    auto manifest = Files::Read(folder + "/ConfigManifest.json"), content = Files::Read(folder + "/Database.bytes");
    if (!SigningKey::Load(folder) || !manifest || !content) throw std::runtime_error("Build the game data first");
    return 1e3 * SecondsOf([&] {
               GameDatabases databases;
               if (!databases.Load(*manifest, *content)) throw std::runtime_error("The game data does not load");
           });
});

}
}
