// Finds the newest game data that fits this version of the game: downloaded, kept from last time, or built in.
#pragma once

#include "engine/component.h"
#include "gamedata/game_databases.h"

namespace tidewake {

// Fetches one file and calls one of the two back, once.
using GetRemoteFile = std::function<void(const std::string& url, std::function<void(std::string bytes)> onFileLoaded,
                                         std::function<void(long status, std::string reason)> onError)>;

class DatabaseLoader : public Component {
public:
    struct Places {
        std::string StaticURL;     // of the backend's file area
        std::string CacheFolder;   // where downloads are kept
        std::string BuiltInFolder; // what came with the game
    };
    DatabaseLoader& Setup(const std::string& staticURL); // with the game's own folders, over the network
    DatabaseLoader& Setup(Places places, GetRemoteFile getRemoteFile);

    // Calls back exactly once, later, and always with game data; it is empty when even the built-in copy is broken.
    void LoadGameDatabases(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded);
    std::shared_ptr<GameDatabases> LoadBuiltIn() const;

    std::string RemoteManifestURL() const { return _places.StaticURL + "/" + GameDatabases::MANIFEST_FILENAME; }
    std::string RemoteDatabaseURL() const { return _places.StaticURL + "/" + GameDatabases::DATABASE_FILENAME; }
    std::string CachedManifestFilename() const { return _places.CacheFolder + "/ca.quillfen.vrask.manifest.json"; }
    std::string CachedDatabaseFilename() const { return _places.CacheFolder + "/ca.quillfen.vrask.database.bytes"; }

private:
    using Databases = std::shared_ptr<GameDatabases>;
    using Bytes = std::optional<std::string>; // none when the file could not be had

    Task LoadCR(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded);
    Task FindNewestCR(Databases& newest); // none when the built-in copy has to do
    Task DownloadCR(std::string url, Bytes& bytes);

    Databases LoadCached() const;
    void FlushCache() const;

    Places _places;
    GetRemoteFile _getRemoteFile;
};

}
