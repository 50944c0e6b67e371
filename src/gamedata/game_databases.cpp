#include "gamedata/game_databases.h"

#include "engine/device/files.h"
#include "engine/json.h"
#include "gamedata/compression.h"
#include "gamedata/database_manifest.h"

namespace tidewake {

bool GameDatabases::Load(std::string_view manifestData, std::string_view contentData) {
    auto manifest = DatabaseManifest::FromJson(manifestData);
    if (!manifest || !manifest->Validates(contentData)) {
        LogWarning("Invalid database manifest");
        return false;
    }
    auto json = Decompress(contentData);
    return json && FromJson(*json, *this);
}

bool GameDatabases::Load(const std::string& folder) {
    auto manifest = Files::Read(folder + "/" + MANIFEST_FILENAME),
         content = Files::Read(folder + "/" + DATABASE_FILENAME);
    return manifest && content && Load(*manifest, *content);
}

}
