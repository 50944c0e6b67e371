// The backend must answer every request, and never with an internal error.
//
// Each line of the input is a request: who sends it, the method, the path and the body. 1 and 2 are guests, 0 is not
// signed in. The id of guest 1 is *, so that a path can be used as it is written in the code, such as /user/friends/*.

#include "common/game_version.h"
#include "common/hashing.h"
#include "engine/device/files.h"
#include "gamedata/signing_key.h"
#include "server/game/game_server.h"
#include "tests/fuzz/silence.h"

#include <map>
#include <sstream>

using namespace tidewake;
using namespace tidewake::server;

namespace {

constexpr const char* GUESTS[] = {"*", "friend"};

struct TestServer {
    class Store Kept{":memory:"};
    GameDatabases Tables;
    ServerRules Rules;
    ServerLoop Loop;
    DiskSync Sync{Loop, Kept, ":memory:"};
    GameServer Game{Loop, Sync, {Kept, Tables, Rules}, 0};
    Backend RestBackend{Kept, Tables, Rules, Game, "/dev/null", 8090, ""}; // nothing can be saved in this folder
    Router RestRouter{Kept};
    std::map<std::string, std::string> Logins; // by guest and kind of login

    TestServer() {
        const std::string& folder = Files::GameDataFolder();
        if (!SigningKey::Load(folder) || !Rules.Load(folder) || !Tables.Load(folder)) __builtin_trap();
        for (auto add : MODULES) add(RestRouter, RestBackend);
        for (const char* uid : GUESTS) {
            Kept.Change("INSERT INTO accounts (uid) VALUES (?)", {uid});
            Kept.Change("INSERT INTO users (uid, first_login, last_login, version) VALUES (?, '', '', ?)",
                        {uid, GameVersion::GetGameVersion()});
        }
    }
    const std::string& LoginOf(const std::string& uid, const char* kind) { // replaces a login that is no longer valid
        std::string& login = Logins[uid + kind];
        if (RestRouter.UserOf(login, kind).empty())
            login = "Basic " + Hashing::Base64(uid + ":" + RestRouter.NewSession(uid, kind));
        return login;
    }
};

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    SetLogHandler(silence);
    static TestServer server;
    std::istringstream lines(std::string(reinterpret_cast<const char*>(data), size));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        char guest = 0;
        ServerRequest request{.LocalAddress = "localhost"};
        words >> guest >> request.Method >> request.Target >> std::ws;
        std::getline(words, request.Body, '\0');
        if (guest == '1' || guest == '2')
            request.Authorization =
                server.LoginOf(GUESTS[guest - '1'], request.Target.starts_with("/auth") ? "auth" : "game");

        ServerAnswer answer = server.RestRouter.Answer(request);
        // Don't run answer.Work: it hashes passwords, which is slow on purpose, and saves pictures from feedback. All
        // hashes stay empty and therefore equal, so every password is accepted as correct.
        while (answer.Then) answer = answer.Then();
        if (answer.Status == 500) __builtin_trap();
        if (answer.Status == 200 && answer.ContentType == "application/json" && !JsonDocument(answer.Body).Root())
            __builtin_trap();
    }
    return 0;
}
