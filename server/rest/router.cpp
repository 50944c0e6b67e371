#include "server/rest/router.h"

#include "common/date_time.h"
#include "common/hashing.h"
#include "engine/log.h"
#include "engine/net/url.h"

namespace tidewake::server {

namespace {

// Maximum number of sessions per player and kind ("auth" or "game"). Each of the player's devices needs its own.
constexpr int SESSIONS_KEPT = 8;

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        size_t end = std::min(text.find(separator), text.size());
        if (end) parts.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

std::vector<std::string> PathOf(const ServerRequest& request) {
    return Split(std::string_view(request.Target).substr(0, request.Target.find('?')), '/');
}

bool Fits(const std::vector<std::string>& pattern, const std::vector<std::string>& path) {
    return std::ranges::equal(pattern, path, [](auto& part, auto& given) { return part == "*" || part == given; });
}

struct Credentials {
    std::string Uid, Token; // Token is a digest, so that nobody can log in with what the database stores
};

Credentials ReadCredentials(std::string_view authorization) {
    if (!authorization.starts_with("Basic ")) return {};
    auto plain = Hashing::FromBase64(authorization.substr(6));
    size_t colon = plain ? plain->find(':') : std::string::npos;
    if (colon == std::string::npos) return {};
    return {plain->substr(0, colon), Hashing::Sha256Hex(plain->substr(colon + 1))};
}
}

std::vector<std::string> Call::List(size_t id) const {
    auto list = Split(Ids[id], ',');
    if (list.size() > 200) list.resize(200);
    return list;
}

void Router::Add(const char* method, const char* path, Access access, std::function<ServerAnswer(const Call&)> handle) {
    _routes.push_back({method, Split(path, '/'), access, std::move(handle)});
}

void Router::AddLarge(const char* method, const char* path, std::function<ServerAnswer(const Call&)> handle) {
    Add(method, path, Access::Player, std::move(handle));
    _routes.back().IsLarge = true;
}

void Router::AddInMemory(const char* path, std::function<ServerAnswer(const Call&)> handle) {
    Add("GET", path, Access::Player, std::move(handle));
    _routes.back().IsInMemory = true;
}

bool Router::IsInMemory(const ServerRequest& request) const {
    auto path = PathOf(request);
    return std::ranges::any_of(_routes, [&](auto& route) { return route.IsInMemory && Fits(route.Path, path); });
}

bool Router::IsLargeAllowed(const ServerRequest& header) const {
    auto path = Split(header.Target, '/');
    return std::ranges::any_of(_routes, [&](auto& route) { return route.IsLarge && route.Path == path; }) &&
           !UserOf(header.Authorization, "game").empty();
}

std::string Router::AccountOf(const ServerRequest& header) const {
    std::string uid = UserOf(header.Authorization, "game");
    return uid.empty() ? UserOf(header.Authorization, "auth") : uid;
}

ServerAnswer Router::Answer(const ServerRequest& request) const {
    auto path = PathOf(request);
    bool known = false;
    for (const Route& route : _routes) {
        if (!Fits(route.Path, path)) continue;
        known = true;
        if (route.Method != request.Method) continue;
        Call call{{}, "", request.Body, request.LocalAddress, request.Caller, request.Authorization};
        for (size_t i = 0; i < path.size(); ++i)
            if (route.Path[i] == "*") call.Ids.push_back(PercentDecode(path[i]));
        if (route.Access == Access::SignedIn) {
            call.Uid = UserOf(request.Authorization, "auth");
        } else if (route.Access != Access::Anybody) {
            call.Uid = UserOf(request.Authorization, "game");
            if (call.Uid.empty()) return Status(401, "session");
            if (route.Access == Access::Owner && call.Uid != call.Ids[0]) return Status(401, "credentials");
        }
        if (route.IsInMemory) return route.Handle(call);
        return OrFailure(route, [&] { return route.Handle(call); });
    }
    return Status(known ? 405 : 404);
}

ServerAnswer Router::OrFailure(const Route& route, const std::function<ServerAnswer()>& handle) const {
    try {
        ServerAnswer answer = _store.InTransaction(handle);
        if (answer.Then) answer.Then = [this, &route, then = answer.Then] { return OrFailure(route, then); };
        return answer;
    } catch (const std::exception& error) {
        LogError(route.Method + " /" + route.Path[0] + " failed: " + error.what());
        return Status(500);
    }
}

std::string Router::UserOf(std::string_view authorization, const char* kind) const {
    auto [uid, token] = ReadCredentials(authorization);
    auto rows = _store.Select("SELECT uid FROM sessions WHERE token = ? AND uid = ? AND kind = ?", {token, uid, kind});
    return rows.empty() ? "" : rows[0].Text(0);
}

void Router::EndSession(std::string_view authorization) const {
    auto [uid, token] = ReadCredentials(authorization);
    _store.Change("DELETE FROM sessions WHERE token = ? AND uid = ?", {token, uid});
}

std::string Router::NewSession(const std::string& uid, const char* kind) const {
    std::string token = Hashing::RandomText(40);
    _store.Change("INSERT INTO sessions (token, uid, kind, made) VALUES (?, ?, ?, ?)",
                  {Hashing::Sha256Hex(token), uid, kind, DateTime::UtcNow().Ticks});
    _store.Change("DELETE FROM sessions WHERE uid = ?1 AND kind = ?2 AND token NOT IN "
                  "(SELECT token FROM sessions WHERE uid = ?1 AND kind = ?2 ORDER BY rowid DESC LIMIT ?3)",
                  {uid, kind, SESSIONS_KEPT});
    return token;
}

}
