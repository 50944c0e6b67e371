// Tests which copy of the game data is loaded: the downloaded, the cached or the built-in one.

#include "common/game_version.h"
#include "common/hashing.h"
#include "engine/json.h"
#include "engine/scene.h"
#include "gamedata/compression.h"
#include "gamedata/database_loader.h"
#include "gamedata/database_manifest.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace tidewake {
namespace {

namespace fs = std::filesystem;

// A copy of the game data: its content, which includes the copy's name, and the manifest for this content.
struct Copy {
    std::string Manifest, Content;
};
Copy CopyNamed(const std::string& name, std::string version = GameVersion::GetGameVersion()) {
    std::string content = Compress(
        R"({"_futureDB":{},"_keyValueDB":{"_keyValueConfig":[{"Key":"KitSellMult","Value":")" + name + R"("}]}})");
    auto manifest = DatabaseManifest::FromContent(std::move(version), "", content);
    return {ToJson(manifest), content};
}

class DatabaseLoaderTest : public testing::Test {
protected:
    DatabaseLoaderTest() {
        char name[] = "/tmp/tidewake-loader.XXXXXX";
        Folder = mkdtemp(name);
        fs::create_directories(Folder / "built-in");
        fs::create_directories(Folder / "cache");
        Save("built-in/ConfigManifest.json", BuiltIn.Manifest);
        Save("built-in/Database.bytes", BuiltIn.Content);
    }
    ~DatabaseLoaderTest() override { fs::remove_all(Folder); }

    void Save(const std::string& name, const std::optional<std::string>& bytes) {
        if (bytes)
            std::ofstream(Folder / name, std::ios::binary) << *bytes;
        else
            fs::remove(Folder / name);
    }
    void SaveCache(const std::optional<std::string>& manifest, const std::optional<std::string>& content) {
        Save("cache/ca.quillfen.vrask.manifest.json", manifest);
        Save("cache/ca.quillfen.vrask.database.bytes", content);
    }

    // Loads the game data and returns the name of the copy that was used. Files that are nullopt can't be downloaded.
    std::string Load(std::optional<std::string> manifest, std::optional<std::string> content) {
        Scene scene;
        auto serve = [&](const std::string& url, auto onFileLoaded, auto onError) { // calls back before it returns
            auto& file = url == "http://host/static/ConfigManifest.json" ? manifest : content;
            if (file)
                onFileLoaded(*file);
            else
                onError(0, "Request timeout");
        };
        std::string folder = Folder.string();
        auto& loader = NewChild<DatabaseLoader>(scene.Root())
                           .Setup({"http://host/static", folder + "/cache", folder + "/built-in"}, serve);
        std::string taken;
        loader.LoadGameDatabases([&](std::shared_ptr<const GameDatabases> databases) {
            taken += databases->KeyValueDB().Get(KeyValue::KitSellMult, "nothing");
        });
        EXPECT_EQ(taken, "") << "The loader called back before LoadGameDatabases returned";
        for (int frame = 0; frame < 9; ++frame) scene.RunFrame(1 / 60.0);
        return taken; // contains the name twice if the loader called back twice
    }

    struct Key {
        Key() { Hashing::SetKey(std::string(64, 'k')); }
    } SigningKey; // declared before the copies that it signs
    fs::path Folder;
    Copy BuiltIn = CopyNamed("built-in"), Old = CopyNamed("old"), New = CopyNamed("new");
    LogCapture Log;
};

TEST_F(DatabaseLoaderTest, FallsBackToTheCachedOrBuiltInCopy) {
    using File = std::optional<std::string>;
    const File none;
    Copy future = CopyNamed("future", "9.9.9"), past = CopyNamed("past", "0.9.0");
    Copy endless = CopyNamed(std::string(20 << 20, 'x'));
    std::string halfContent = New.Content.substr(0, New.Content.size() / 2);
    std::string otherContent = New.Content;
    otherContent.back() ^= 1;

    struct Case {
        const char* What;
        File CachedManifest, CachedContent, Manifest, Content;
        const char *Taken, *TakenOffline; // the copy used now, and at the next start without a network
    };
    const Case CASES[] = {
        {"first start without a network", none, none, none, none, "built-in", "built-in"},
        {"first start with a network", none, none, New.Manifest, New.Content, "new", "new"},
        {"the cached data is current", Old.Manifest, Old.Content, Old.Manifest, none, "old", "old"},
        {"newer data", Old.Manifest, Old.Content, New.Manifest, New.Content, "new", "new"},
        {"newer data cannot be downloaded", Old.Manifest, Old.Content, New.Manifest, none, "built-in", "built-in"},
        {"data for another version of the game", Old.Manifest, Old.Content, future.Manifest, future.Content, "built-in",
         "old"},
        {"the game is newer than its cache", past.Manifest, past.Content, New.Manifest, New.Content, "new", "new"},
        {"the game is newer than its cache and the backend", past.Manifest, past.Content, past.Manifest, past.Content,
         "built-in", "built-in"},
        {"unreadable cached manifest", "{\"_version\"", Old.Content, New.Manifest, New.Content, "new", "new"},
        {"unreadable remote manifest", Old.Manifest, Old.Content, "<html>", New.Content, "built-in", "old"},
        {"truncated cached data", Old.Manifest, Old.Content.substr(0, 20), none, none, "built-in", "built-in"},
        {"missing cached data", Old.Manifest, none, Old.Manifest, Old.Content, "built-in", "built-in"},
        {"truncated download", none, none, New.Manifest, halfContent, "built-in", "built-in"},
        {"a small download that decompresses to too much data", Old.Manifest, Old.Content, endless.Manifest,
         endless.Content, "built-in", "built-in"},
        {"tampered download", Old.Manifest, Old.Content, New.Manifest, otherContent, "built-in", "built-in"},
    };
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.What);
        SaveCache(c.CachedManifest, c.CachedContent);
        EXPECT_EQ(Load(c.Manifest, c.Content), c.Taken);
        EXPECT_EQ(Load(none, none), c.TakenOffline);
    }
}

TEST_F(DatabaseLoaderTest, ReturnsEmptyDataIfTheBuiltInCopyIsBroken) {
    Save("built-in/Database.bytes", BuiltIn.Content + "x");
    EXPECT_EQ(Load(std::nullopt, std::nullopt), "nothing");
    EXPECT_TRUE(Log.Has("Could not load database"));
    Save("built-in/Database.bytes", std::nullopt);
    EXPECT_EQ(Load(std::nullopt, std::nullopt), "nothing");
    EXPECT_TRUE(Log.Has("Could not find local resources for database"));
}

TEST_F(DatabaseLoaderTest, RejectsAllDataIfTheGameHasNoSigningKey) {
    Hashing::SetKey("");
    Copy forged = CopyNamed("forged");
    EXPECT_EQ(Load(forged.Manifest, forged.Content), "nothing");
}

TEST_F(DatabaseLoaderTest, ReturnsTheDownloadEvenIfCachingFails) {
    fs::create_directories(Folder / "cache/ca.quillfen.vrask.database.bytes/in-the-way");
    EXPECT_EQ(Load(New.Manifest, New.Content), "new");
    EXPECT_TRUE(Log.Has("Swallowing exception in FlushCache"));
    EXPECT_TRUE(Log.Has("Swallowing exception in CacheDatabase"));
}

TEST_F(DatabaseLoaderTest, DoesNotCallBackAfterItIsDestroyed) {
    Scene scene;
    std::function<void(std::string)> answer;
    auto& loader = NewChild<DatabaseLoader>(scene.Root())
                       .Setup({"", Folder.string() + "/cache", Folder.string() + "/built-in"},
                              [&](const std::string&, auto onFileLoaded, auto) { answer = onFileLoaded; });
    loader.LoadGameDatabases([](auto) { FAIL(); });
    loader.Object().Destroy();
    scene.RunFrame(1 / 60.0);
    answer(New.Manifest);
    scene.RunFrame(1 / 60.0);
}
}
}
