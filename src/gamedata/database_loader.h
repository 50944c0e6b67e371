// Loads the game data for this version of the game: downloaded, cached by an earlier start, or shipped with the game.
#pragma once

#include "engine/component.h"
#include "gamedata/game_databases.h"

namespace tidewake {

// Fetches a file, then calls either onFileLoaded or onError, exactly once.
using GetRemoteFile = std::function<void(const std::string& url, std::function<void(std::string bytes)> onFileLoaded,
                                         std::function<void(long status, std::string reason)> onError)>;

class DatabaseLoader : public Component {
public:
    struct Places {
        std::string StaticURL;     // address of the backend's static files
        std::string CacheFolder;   // where downloads are kept
        std::string BuiltInFolder; // data that is shipped with the game
    };
    DatabaseLoader& Setup(const std::string& staticURL); // uses the game's own folders and real downloads
    DatabaseLoader& Setup(Places places, GetRemoteFile getRemoteFile);

    // Calls back exactly once, always after this function has returned, but never after the loader has been destroyed.
    // The data is never null, but it is empty if even the built-in copy is broken.
    void LoadGameDatabases(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded);
    std::shared_ptr<GameDatabases> LoadBuiltIn() const;

    std::string RemoteManifestURL() const { return _places.StaticURL + "/" + GameDatabases::MANIFEST_FILENAME; }
    std::string RemoteDatabaseURL() const { return _places.StaticURL + "/" + GameDatabases::DATABASE_FILENAME; }
    std::string CachedManifestFilename() const { return _places.CacheFolder + "/ca.quillfen.vrask.manifest.json"; }
    std::string CachedDatabaseFilename() const { return _places.CacheFolder + "/ca.quillfen.vrask.database.bytes"; }

private:
    using Databases = std::shared_ptr<GameDatabases>;
    using Bytes = std::optional<std::string>; // nullopt if the file is not available

    Task LoadCR(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded);
    Task FindNewestCR(Databases& newest); // newest stays null if only the built-in copy can be used
    Task DownloadCR(std::string url, Bytes& bytes);

    Databases LoadCached() const;
    void FlushCache() const;

    Places _places;
    GetRemoteFile _getRemoteFile;
};

}
