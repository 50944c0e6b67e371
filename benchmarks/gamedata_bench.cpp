#include "benchmarks/bench.h"
#include "common/hashing.h"
#include "gamedata/game_databases.h"
#include "gamedata/signing_key.h"

#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace tidewake {
namespace {

std::string BuiltIn(const std::string& name) {
    std::ifstream file(std::getenv("TIDEWAKE_GAMEDATA") + name, std::ios::binary);
    return std::string(std::istreambuf_iterator(file), {});
}

// Checking, unpacking and indexing the whole document, texts of all languages included.
const Bench LOAD("gamedata/load-ms", "ms", [] {
    const char* folder = std::getenv("TIDEWAKE_GAMEDATA");
    if (!folder || !SigningKey::Load(folder)) throw std::runtime_error("Build the game data first");
    std::string manifest = BuiltIn("/ConfigManifest.json"), content = BuiltIn("/Database.bytes");
    return 1e3 * SecondsOf([&] {
               GameDatabases databases;
               if (!databases.Load(manifest, content)) throw std::runtime_error("The game data does not load");
           });
});

}
}
