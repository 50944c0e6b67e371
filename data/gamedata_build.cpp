// gamedata-build SHEETS OUTPUT: turns the authored sheets into Database.bytes and ConfigManifest.json.
// Names every fault of the sheets, and then leaves the data as it was.
#include "common/game_version.h"
#include "common/hashing.h"
#include "engine/json.h"
#include "gamedata/authoring/data_build.h"
#include "gamedata/compression.h"
#include "gamedata/database_manifest.h"
#include "gamedata/signing_key.h"

#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sys/file.h>

using namespace tidewake;
namespace fs = std::filesystem;

static SheetTexts ReadSheets(const fs::path& folder) {
    SheetTexts sheets;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        std::ifstream file(entry.path(), std::ios::binary);
        sheets[entry.path().filename()] = std::string(std::istreambuf_iterator(file), {});
    }
    return sheets;
}

// Whoever reads the file meanwhile sees the old one or the new one, never half of it.
static void Replace(const fs::path& path, std::string_view content) {
    fs::path unfinished = path.string() + ".new";
    std::ofstream file(unfinished, std::ios::binary);
    file << content;
    file.close();
    if (!file) throw fs::filesystem_error("cannot write", unfinished, std::make_error_code(std::errc::io_error));
    fs::rename(unfinished, path);
}

static int Build(const fs::path& folder, const fs::path& output) {
    GameDatabases databases;
    std::vector<std::string> faults = BuildGameData(ReadSheets(folder), databases);
    for (const std::string& fault : faults) std::cerr << (folder / fault).string() << "\n";
    if (!faults.empty()) return 1;

    fs::create_directories(output);
    flock(open(output.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC),
          LOCK_EX); // one build at a time, until the program ends
    if (!SigningKey::LoadOrMake(output)) return 1;
    std::string document = Compress(ToJson(databases));
    auto manifest = DatabaseManifest::FromContent(GameVersion::GetGameVersion(),
                                                  Hashing::Sha256Hex(document).substr(0, 12), document);
    Replace(output / "Database.bytes", document);
    Replace(output / "ConfigManifest.json", ToJson(manifest));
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
