// Says which version of the game a document of game data is for, and proves that it is the publisher's own.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class DatabaseManifest {
public:
    static std::optional<DatabaseManifest> FromJson(std::string_view json); // nothing when the text does not parse
    static DatabaseManifest FromContent(std::string version, std::string commitHash, std::string_view contentBytes);
    static std::string ComputeHash(std::string_view version, std::string_view contentBytes);

    const std::string& Version() const { return _version; }
    const std::string& Hash() const { return _hash; }
    bool Validates(std::string_view contentBytes) const; // the compressed document is for this game, and untouched

    template<class Visitor> void Fields(Visitor& field) {
        field("_version", _version);
        field("_commitHash", _commitHash);
        field("_hash", _hash);
    }

private:
    std::string _version;
    std::string _commitHash; // names the build of the data; nobody checks it
    std::string _hash;
};

}
