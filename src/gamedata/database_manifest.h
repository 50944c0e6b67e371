// Describes a game data document: which version of the game it is for, and a keyed hash that reveals any change.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class DatabaseManifest {
public:
    static std::optional<DatabaseManifest> FromJson(std::string_view json); // nullopt if it is not valid JSON
    static DatabaseManifest FromContent(std::string version, std::string commitHash, std::string_view contentBytes);
    static std::string ComputeHash(std::string_view version, std::string_view contentBytes);

    const std::string& Version() const { return _version; }
    const std::string& Hash() const { return _hash; }
    // True if contentBytes, a compressed document, matches the hash and is for the running version of the game.
    bool Validates(std::string_view contentBytes) const;

    template<class Visitor> void Fields(Visitor& field) {
        field("_version", _version);
        field("_commitHash", _commitHash);
        field("_hash", _hash);
    }

private:
    std::string _version;
    std::string _commitHash; // identifies the build of the data, for information only
    std::string _hash;
};

}
