#include "gamedata/database_loader.h"

#include "common/file_util.h"
#include "common/game_version.h"
#include "engine/device/files.h"
#include "engine/scene_object.h"
#include "gamedata/database_manifest.h"

#include <filesystem>

namespace tidewake {

static void WriteFile(const std::string& path, const std::string& bytes, const char* step) {
    std::string reason;
    if (!Files::Write(path, bytes, &reason)) LogWarning("Swallowing exception in " + std::string(step) + ": " + reason);
}

static std::shared_ptr<GameDatabases> Read(const std::optional<std::string>& manifest,
                                           const std::optional<std::string>& content) {
    auto databases = std::make_shared<GameDatabases>();
    if (manifest && content) return databases->Load(*manifest, *content) ? databases : nullptr;
    LogWarning("Database manifest or content are null");
    return nullptr;
}

DatabaseLoader& DatabaseLoader::Setup(const std::string& staticURL) {
    auto& files = Object().Add<RemoteFileLoader>();
    return Setup({staticURL, Files::DataFolder(), Files::GameDataFolder()},
                 [&files](auto& url, auto onFileLoaded, auto onError) {
                     files.GetRemoteFile(url, std::move(onFileLoaded), std::move(onError));
                 });
}

DatabaseLoader& DatabaseLoader::Setup(Places places, GetRemoteFile getRemoteFile) {
    _places = std::move(places);
    _getRemoteFile = std::move(getRemoteFile);
    return *this;
}

void DatabaseLoader::LoadGameDatabases(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded) {
    Start(LoadCR(std::move(onDatabaseLoaded)));
}

Task DatabaseLoader::LoadCR(std::function<void(std::shared_ptr<const GameDatabases>)> onDatabaseLoaded) {
    Databases newest;
    co_await FindNewestCR(newest);
    onDatabaseLoaded(newest ? newest : LoadBuiltIn());
}

Task DatabaseLoader::FindNewestCR(Databases& newest) {
    std::string version = GameVersion::GetGameVersion();
    Bytes cachedBytes = Files::Read(CachedManifestFilename());
    auto cached = cachedBytes ? DatabaseManifest::FromJson(*cachedBytes) : std::nullopt;
    bool isCacheCurrent = cached && cached->Version() == version;
    if (!isCacheCurrent) FlushCache();

    Bytes manifest;
    co_await DownloadCR(RemoteManifestURL(), manifest);
    if (!manifest) {
        if (isCacheCurrent) newest = LoadCached();
        co_return;
    }
    if (isCacheCurrent) {
        auto remote = DatabaseManifest::FromJson(*manifest);
        if (!remote || remote->Version() != version) co_return;
        if (remote->Hash() == cached->Hash()) {
            newest = LoadCached();
            co_return;
        }
    }
    WriteFile(CachedManifestFilename(), *manifest, "CacheManifest");

    Bytes content;
    co_await DownloadCR(RemoteDatabaseURL(), content);
    if (!content) co_return;
    newest = Read(Files::Read(CachedManifestFilename()), content);
    if (newest)
        WriteFile(CachedDatabaseFilename(), *content, "CacheDatabase");
    else
        newest = LoadCached();
}

Task DatabaseLoader::DownloadCR(std::string url, Bytes& bytes) {
    struct Download {
        bool IsDone = false;
        Bytes Result;
    };
    auto download = std::make_shared<Download>(); // shared with the callbacks, which may outlive this task
    _getRemoteFile(
        url,
        [download](std::string result) {
            if (!std::exchange(download->IsDone, true)) download->Result = std::move(result);
        },
        [download](long, const std::string&) { download->IsDone = true; });
    // Even if the file has already arrived, LoadGameDatabases must return before it calls back.
    co_await NextFrame();
    co_await Until{[download] { return download->IsDone; }};
    bytes = std::move(download->Result);
}

DatabaseLoader::Databases DatabaseLoader::LoadCached() const {
    Databases databases = Read(Files::Read(CachedManifestFilename()), Files::Read(CachedDatabaseFilename()));
    if (!databases) FlushCache();
    return databases;
}

DatabaseLoader::Databases DatabaseLoader::LoadBuiltIn() const {
    Bytes manifest = Files::Read(_places.BuiltInFolder + "/" + GameDatabases::MANIFEST_FILENAME),
          content = Files::Read(_places.BuiltInFolder + "/" + GameDatabases::DATABASE_FILENAME);
    if (!manifest || !content)
        LogError("Could not find local resources for database");
    else if (Databases databases = Read(manifest, content))
        return databases;
    else
        LogError("Could not load database");
    return std::make_shared<GameDatabases>();
}

void DatabaseLoader::FlushCache() const {
    for (const std::string& path : {CachedDatabaseFilename(), CachedManifestFilename()}) {
        std::error_code error;
        std::filesystem::remove(path, error);
        if (!error) continue;
        LogWarning("Swallowing exception in FlushCache: " + error.message());
        return;
    }
}

}
