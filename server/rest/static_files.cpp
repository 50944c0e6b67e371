// The published game data, for clients that look for newer data than they came with.

#include "engine/device/files.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddStaticFiles(Router& router) {
    for (const char* name : {GameDatabases::MANIFEST_FILENAME, GameDatabases::DATABASE_FILENAME}) {
        std::string path = std::string("/static/") + name;
        // Read the files only once, so that clients get the data that this server uses, even if a build writes newer
        // files.
        auto bytes = Files::Read(Files::GameDataFolder() + "/" + name);
        router.Add("GET", path.c_str(), Access::Anybody, [bytes](const Call&) {
            return bytes ? ServerAnswer{200, *bytes, "application/octet-stream"} : Status(404);
        });
    }
}

}
