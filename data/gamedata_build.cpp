// gamedata-build SHEETS OUTPUT: turns the authored sheets into Database.bytes and ConfigManifest.json, which client and
// server load, and ServerRules.json for the server. If the sheets have faults, it prints them all and leaves the
// existing data as it is.
#include "common/game_version.h"
#include "common/hashing.h"
#include "data/authoring/data_build.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "gamedata/compression.h"
#include "gamedata/database_manifest.h"
#include "gamedata/signing_key.h"

#include <fcntl.h>
#include <filesystem>
#include <iostream>
#include <stdexcept>
#include <sys/file.h>

using namespace tidewake;
namespace fs = std::filesystem;

static void Save(const fs::path& path, std::string_view content) {
    std::string reason;
    if (!Files::Write(path, content, &reason))
        throw std::runtime_error("cannot write " + path.string() + ": " + reason);
}

static int Build(const fs::path& folder, const fs::path& output) {
    GameDatabases databases;
    ServerRules serverRules;
    std::vector<std::string> faults = BuildGameData(ReadSheets(folder), databases, serverRules);
    for (const std::string& fault : faults) std::cerr << (folder / fault).string() << "\n";
    if (!faults.empty()) return 1;

    fs::create_directories(output);
    // Only one build runs at a time. The lock is released when the program ends.
    flock(open(output.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC), LOCK_EX);
    if (!SigningKey::LoadOrMake(output)) return 1;
    std::string document = Compress(ToJson(databases));
    auto manifest = DatabaseManifest::FromContent(GameVersion::GetGameVersion(),
                                                  Hashing::Sha256Hex(document).substr(0, 12), document);
    Save(output / GameDatabases::DATABASE_FILENAME, document);
    Save(output / GameDatabases::MANIFEST_FILENAME, ToJson(manifest));
    Save(output / ServerRules::FILE_NAME, ToJson(serverRules));
    return 0;
}

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "gamedata-build SHEETS OUTPUT\n";
        return 2;
    }
    try {
        return Build(arguments[1], arguments[2]);
    } catch (const std::exception& error) {
        std::cerr << "gamedata-build: " << error.what() << "\n";
        return 1;
    }
}
