// The published game data, for clients that look for newer data than they came with.

#include "engine/device/files.h"
#include "server/rest/routes.h"

namespace tidewake::server {

void AddStaticFiles(Router& router) {
    for (const char* name : {"ConfigManifest.json", "Database.bytes"}) {
        std::string path = std::string("/static/") + name;
        router.Add("GET", path.c_str(), Access::Anybody, [name](const Call&) -> ServerAnswer {
            auto bytes = Files::Read(Files::GameDataFolder() + "/" + name);
            return bytes ? ServerAnswer{200, std::move(*bytes), "application/octet-stream"} : Status(404);
        });
    }
}

}
