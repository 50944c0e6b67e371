#include "benchmarks/bench.h"
#include "engine/device/files.h"
#include "gamedata/game_databases.h"
#include "gamedata/signing_key.h"

#include <stdexcept>

namespace tidewake {
namespace {

// The time to check, unpack and index the whole game data, with the texts of all languages.
const Bench LOAD("gamedata/load-ms", "ms", [] {
    std::string folder = Files::GameDataFolder();
    if (!SigningKey::Load(folder)) throw std::runtime_error("Build the game data first");
    return 1e3 * SecondsOf([&] {
               GameDatabases databases;
               if (!databases.Load(folder)) throw std::runtime_error("The game data does not load");
           });
});

}
}
