#include "gamedata/database_manifest.h"

#include "common/game_version.h"
#include "common/hashing.h"
#include "engine/json.h"

namespace tidewake {

std::optional<DatabaseManifest> DatabaseManifest::FromJson(std::string_view json) {
    JsonDocument document(json);
    if (!CheckJson(document) || !document.Root().IsRecord()) return std::nullopt;
    DatabaseManifest manifest;
    detail::JsonReader::Read(document.Root(), manifest);
    return manifest;
}

DatabaseManifest DatabaseManifest::FromContent(std::string version, std::string commitHash,
                                               std::string_view contentBytes) {
    DatabaseManifest manifest;
    manifest._hash = ComputeHash(version, contentBytes);
    manifest._version = std::move(version);
    manifest._commitHash = std::move(commitHash);
    return manifest;
}

std::string DatabaseManifest::ComputeHash(std::string_view version, std::string_view contentBytes) {
    return Hashing::ComputeHash({version, contentBytes});
}

bool DatabaseManifest::Validates(std::string_view contentBytes) const {
    // Without a key, anybody could compute a valid hash.
    return Hashing::HasKey() && _version == GameVersion::GetGameVersion() &&
           Hashing::EqualInConstantTime(_hash, ComputeHash(_version, contentBytes));
}

}
