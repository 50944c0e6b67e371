#include "server/local_server.h"

#include "common/device_util.h"
#include "engine/net/rate_limiter.h"
#include "engine/net/url.h"

namespace tidewake::server {

static constexpr double MINUTE = 60, HOUR = 3600;

LocalServer::LocalServer(const Options& options, const GameDatabases& tables, const ServerRules& rules)
    : _options(options)
    , _lock(options.Folder)
    , _backup(options.Folder)
    , _store(options.Folder + "/server.db")
    , _diskSync(_loop, _store, options.Folder + "/server.db")
    , _game(_loop, _diskSync, {_store, tables, rules, options.Tutorials}, options.Players)
    , _backend{_store,
               tables,
               rules,
               _game,
               options.Folder,
               options.SocketPort,
               Url::Parse(options.PublicAddress) ? options.PublicAddress : ""} {
    for (auto add : MODULES) add(_router, _backend);
    AddStaticFiles(_router);
    _loop.After(MINUTE, [this] { CleanUpHourly(); }); // not at once, so that players can join quickly after a restart
    CheckClock();
}

void LocalServer::CleanUpHourly() {
    _loop.After(HOUR, [this] { CleanUpHourly(); });
    _backup.Make();
    ForgetGuests(0);
}

void LocalServer::ForgetGuests(int64_t seen) {
    try {
        if (int64_t last = server::ForgetGuests(_store, seen)) _loop.After(1, [=, this] { ForgetGuests(last); });
    } catch (const StoreError& error) {
        LogError(std::string("Cannot delete unused guest accounts: ") + error.what());
    }
}

void LocalServer::CheckClock() {
    _loop.After(MINUTE, [this] { CheckClock(); });
    if (std::abs(Clock::CorrectUtc()) > MINUTE) _game.CloseAllRooms();
}

// Delays the reply until the changes that the request has made are on disk. If it has made none, delays the reply until
// all earlier changes to this player's data are on disk, because the reply may contain them.
ServerAnswer LocalServer::Answer(const std::string& uid, const std::function<ServerAnswer()>& give) {
    uint64_t before = _store.Changes();
    ServerAnswer answer = give();
    if (answer.Then) answer.Then = [=, this, then = answer.Then] { return Answer(uid, then); };
    uint64_t change = _store.Changes() == before ? _store.LastChangeOf(uid) : _store.Changes();
    if (!change) return answer;
    return {.Later = [=, this](auto send) { _diskSync.WhenSynced(change, [=] { send(answer); }); }};
}

// The page for a friend who opens a shared link in a browser. It shows a command to type, which contains the link's
// path. The path ends before its first unsafe character, otherwise a stranger's link could add commands.
static std::string Welcome(std::string_view target) {
    constexpr const char* SAFE = "/0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    std::string path(target.substr(0, target.find_first_not_of(SAFE)));
    return "This is a server for Tidewake, an online fishing game.\n\n"
           "To join, open a terminal in the folder of your game and run:\n\n"
           "    ./play " +
           DeviceUtil::WebPage(path) +
           "\n\nIf the game says that there is a new version, close it and run this first:\n\n"
           "    git pull --autostash\n\n"
           "If you don't have the game yet, ask the person who sent you this link for a copy.\n";
}

bool LocalServer::Listen() {
    auto url = Url::Parse(_options.PublicAddress);
    auto answer = [this, host = url ? url->Host : _options.PublicAddress](ServerRequest request) -> ServerAnswer {
        // Refuse requests from web pages, except to the password page. Otherwise, any website that a player visits
        // could send requests to this server through the player's browser.
        if (request.IsOfPage && !request.Target.starts_with("/auth/password/")) return Status(403);
        // Without a public address, players reach this server directly. If a proxy on this machine forwards requests
        // from other machines anyway, it was set up for another server, which ran here before. Refuse these requests,
        // because this server doesn't have the players' accounts.
        if (host.empty() && RateLimiter::IsThisMachine(request.LocalAddress) &&
            !RateLimiter::IsThisMachine(request.Caller))
            return Status(503);
        if (!host.empty()) request.LocalAddress = host;
        if (_router.IsInMemory(request)) return _router.Answer(request);
        return {.Then = [this, request = std::move(request)] {
            return Answer(_router.AccountOf(request), [&] { return _router.Answer(request); });
        }};
    };
    auto accountOf = [this](const ServerRequest& header) { return _router.AccountOf(header); };
    auto isLargeAllowed = [this](const ServerRequest& header) { return _router.IsLargeAllowed(header); };
    return _loop.ListenHttp(_options.Address, _options.HttpPort, answer, accountOf, isLargeAllowed) &&
           _loop.ListenWebSocket(
               _options.Address, _options.SocketPort,
               [this](std::shared_ptr<AcceptedSocket> socket) { _game.Accept(std::move(socket)); }, Welcome);
}

}
