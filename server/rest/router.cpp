#include "server/rest/router.h"

#include "common/date_time.h"
#include "common/hashing.h"
#include "engine/log.h"

namespace tidewake::server {

namespace {

constexpr int SESSIONS_KEPT = 8; // of one player and kind: several devices

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        size_t end = std::min(text.find(separator), text.size());
        if (end) parts.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

}

std::string PercentDecode(std::string_view text) {
    auto digit = [](char c) {
        return c >= '0' && c <= '9'   ? c - '0'
               : c >= 'a' && c <= 'f' ? c - 'a' + 10
               : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                      : -1;
    };
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0) {
            plain += char(digit(text[i + 1]) * 16 + digit(text[i + 2]));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::vector<std::string> Call::List(size_t id) const {
    auto list = Split(Ids[id], ',');
    if (list.size() > 200) list.resize(200);
    return list;
}

void Router::Add(const char* method, const char* path, Access access, std::function<ServerAnswer(const Call&)> handle) {
    _routes.push_back({method, Split(path, '/'), access, std::move(handle)});
}

ServerAnswer Router::Answer(const ServerRequest& request) const {
    auto path = Split(std::string_view(request.Target).substr(0, request.Target.find('?')), '/');
    bool known = false;
    for (const Route& route : _routes) {
        if (route.Path.size() != path.size()) continue;
        Call call{{}, "", request.Body, request.LocalAddress};
        bool fits = true;
        for (size_t i = 0; fits && i < path.size(); ++i) {
            if (route.Path[i] == "*")
                call.Ids.push_back(PercentDecode(path[i]));
            else
                fits = route.Path[i] == path[i];
        }
        if (!fits) continue;
        known = true;
        if (route.Method != request.Method) continue;
        if (route.Access == Access::SignedIn) {
            call.Uid = UserOf(request.Authorization, "auth");
        } else if (route.Access != Access::Anybody) {
            call.Uid = UserOf(request.Authorization, "game");
            if (call.Uid.empty()) return Status(401, "session");
            if (route.Access == Access::Owner && call.Uid != call.Ids[0]) return Status(401, "credentials");
        }
        try {
            return route.Handle(call);
        } catch (const std::exception& error) {
            LogError(route.Method + " /" + route.Path[0] + " failed: " + error.what());
            return Status(500);
        }
    }
    return Status(known ? 405 : 404);
}

// Only a digest of the token is kept: who reads the database cannot log in with it.
std::string Router::UserOf(std::string_view authorization, const char* kind) const {
    if (!authorization.starts_with("Basic ")) return "";
    auto plain = Hashing::FromBase64(authorization.substr(6));
    size_t colon = plain ? plain->find(':') : std::string::npos;
    if (colon == std::string::npos) return "";
    auto rows = _store.Select("SELECT uid FROM sessions WHERE token = ? AND uid = ? AND kind = ?",
                              {Hashing::Sha256Hex(plain->substr(colon + 1)), plain->substr(0, colon), kind});
    return rows.empty() ? "" : rows[0].Text(0);
}

std::string Router::NewSession(const std::string& uid, const char* kind) const {
    std::string token = Hashing::RandomText(40);
    _store.Change("INSERT INTO sessions VALUES (?, ?, ?, ?)",
                  {Hashing::Sha256Hex(token), uid, kind, DateTime::UtcNow().Ticks});
    _store.Change("DELETE FROM sessions WHERE uid = ?1 AND kind = ?2 AND token NOT IN "
                  "(SELECT token FROM sessions WHERE uid = ?1 AND kind = ?2 ORDER BY rowid DESC LIMIT ?3)",
                  {uid, kind, SESSIONS_KEPT});
    return token;
}

}
