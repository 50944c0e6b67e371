// The game's accounts: login, names, and what others may see.

#include "backend/cloud/cloud_auth_service.h"
#include "backend/session.h"
#include "backend/user_api.h"
#include "common/device_util.h"
#include "common/game_version.h"
#include "common/localization.h"
#include "server/rest/routes.h"

#include <cstdio>

namespace tidewake::server {

namespace {

struct Login {
    UserRecord User;
    std::string CloudAuthToken;
    void Fields(auto& field) {
        field("User", User);
        field("CloudAuthToken", CloudAuthToken);
    }
};

struct LoginAnswer {
    struct Session Session;
    std::string Message;
    UserRecord User;
    void Fields(auto& field) {
        field("Session", Session);
        field("Message", Message);
        field("User", User);
    }
};

struct Users {
    std::vector<UserRecord> Found;
    void Fields(auto& field) { field("Users", Found); }
};

// Shortens a text and removes control characters, because the server's operator may read it in a terminal.
std::string Short(const std::string& text) { return OneLine(text, 300); }

}

std::array<int, 3> VersionNumbers(const std::string& version) {
    std::array<int, 3> numbers{};
    std::sscanf(version.c_str(), "%d.%d.%d", &numbers[0], &numbers[1], &numbers[2]);
    return numbers;
}

std::optional<UserRecord> FindUser(Store& store, const std::string& uid) {
    auto rows = store.Select("SELECT uid, name, avatar, first_login, last_login, xp, tags, platform, version, "
                             "device_token FROM users WHERE uid = ?",
                             {uid});
    if (rows.empty()) return {};
    const Row& row = rows[0];
    return UserRecord{.Uid = row.Text(0),
                      .CloudAuthUID = row.Text(0),
                      .PlayerName = row.Text(1),
                      .PlayerAvatar = row.Text(2),
                      .FirstLoginTime = row.Text(3),
                      .LastLoginTime = row.Text(4),
                      .XP = int(row.Number(5)),
                      .Tags = row.Text(6),
                      .Platform = row.Text(7),
                      .Version = row.Text(8),
                      .DeviceToken = row.Text(9)};
}

UserRecord PublicPart(UserRecord user) {
    user.CloudAuthUID.clear();
    user.DeviceToken.clear();
    user.Tags.clear();
    return user;
}

void AddUsers(Router& router, Backend& backend) {
    Store& store = backend.Data;

    router.Add("POST", "/user/login", Access::Anybody, [&](const Call& call) {
        Login login;
        FromJson(call.Body, login);
        std::string uid = CheckIdentityToken(store, login.CloudAuthToken);
        if (uid.empty()) return Status(401, "credentials");
        if (VersionNumbers(login.User.Version) < VersionNumbers(GameVersion::GetGameVersion()))
            return Status(403, DeviceUtil::WebPage("/get")); // where the player finds the update
        std::string now = TimeUtil::Format(DateTime::UtcNow());
        return store.InTransaction([&] {
            store.Change("INSERT OR IGNORE INTO users (uid, first_login, last_login) VALUES (?, ?, ?)",
                         {uid, now, now});
            store.Change(
                "UPDATE users SET last_login = ?, platform = ?, version = ?, device_token = ? WHERE uid = ?",
                {now, Short(login.User.Platform), Short(login.User.Version), Short(login.User.DeviceToken), uid});
            return Json(LoginAnswer{{uid, router.NewSession(uid, "game")}, "", *FindUser(store, uid)});
        });
    });

    router.Add("GET", "/user/ping", Access::Player, [](const Call&) { return Status(200); });

    router.Add("PUT", "/user/playerinfo/*", Access::Owner, [&](const Call& call) {
        UserAPI::PlayerInfo info;
        if (!FromJson(call.Body, info)) return Status(400);
        info.PlayerName = StringUtil::Trim(info.PlayerName);
        bool fits = !info.PlayerName.empty() && CanBeShown(info.PlayerName) &&
                    OneLine(info.PlayerName, User::PLAYER_NAME_MAX_CHAR) == info.PlayerName;
        bool avatar =
            info.PlayerAvatar.size() <= 32 && info.PlayerAvatar.find_first_not_of("0123456789,") == std::string::npos;
        if (!fits || !avatar) return Status(400);
        bool isRenamed = FindUser(store, call.Uid)->PlayerName != info.PlayerName;
        store.Change("UPDATE users SET name = ?, avatar = ? WHERE uid = ?",
                     {info.PlayerName, info.PlayerAvatar, call.Uid});
        if (isRenamed) backend.Rooms.BroadcastPlayerInfo(call.Uid);
        return Json(*FindUser(store, call.Uid));
    });

    // Store only the data about the client's device. The client could invent the rest, such as experience and tags.
    router.Add("PUT", "/user/userinfo/*", Access::Owner, [&](const Call& call) {
        UserRecord user;
        if (!FromJson(call.Body, user)) return Status(400);
        store.Change("UPDATE users SET device_token = ?, platform = ?, version = ? WHERE uid = ?",
                     {Short(user.DeviceToken), Short(user.Platform), Short(user.Version), call.Uid});
        return Json(*FindUser(store, call.Uid));
    });

    router.Add("GET", "/user/users/search/*", Access::Player, [&](const Call& call) {
        Users users;
        for (const std::string& uid : call.List(0))
            if (auto user = FindUser(store, uid)) users.Found.push_back(PublicPart(*user));
        return Json(users);
    });

    router.Add("POST", "/user/alias", Access::Player, [&](const Call& call) {
        if (call.Body.empty() || call.Body.size() > 200) return Status(400);
        // Store the alias only if the player has signed in with the platform account that it belongs to. The key of
        // that account begins with the alias.
        store.Change("INSERT INTO aliases (alias, uid) SELECT ?1, ?2 WHERE EXISTS "
                     "(SELECT 1 FROM providers WHERE uid = ?2 AND provider <> ?3 AND substr(key, 1, 16) = ?1) "
                     "ON CONFLICT DO UPDATE SET uid = excluded.uid",
                     {call.Body, call.Uid, AuthProvider::PASSWORD});
        return Status(200);
    });

    router.Add("GET", "/user/alias/search/*", Access::Player, [&](const Call& call) {
        Users users;
        for (const std::string& alias : call.List(0))
            for (const Row& row : store.Select("SELECT uid FROM aliases WHERE alias = ?", {alias}))
                if (auto user = FindUser(store, row.Text(0))) users.Found.push_back(PublicPart(*user));
        return Json(users);
    });
}

}
