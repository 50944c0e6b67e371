// A player's account as stored on the backend: the local player's, a friend's, or that of somebody in the room.
// Everything that shows the same player shares one object, which is updated in place.
#pragma once

#include "backend/player_record.h"

#include <set>

namespace tidewake {

// The fields of an account that are sent as JSON. The server uses this struct, too.
struct UserRecord {
    std::string Uid;
    std::string CloudAuthUID;
    std::string PlayerName;   // empty until the player has chosen one
    std::string PlayerAvatar; // "fisher,hat,frame": hashed gear ids
    std::string FirstLoginTime, LastLoginTime;
    int XP = 0;
    std::string Tags; // separated by commas: "tester", "baitmultiplier"
    std::string Platform;
    std::string Version;
    std::string DeviceToken; // where push messages go

    void Fields(auto& field) {
        field("Uid", Uid);
        field("CloudAuthUID", CloudAuthUID);
        field("PlayerName", PlayerName);
        field("PlayerAvatar", PlayerAvatar);
        field("FirstLoginTime", FirstLoginTime);
        field("LastLoginTime", LastLoginTime);
        field("XP", XP);
        field("Tags", Tags);
        field("Platform", Platform);
        field("Version", Version);
        field("DeviceToken", DeviceToken);
    }
};

class User : public UserRecord {
public:
    static constexpr int PLAYER_NAME_MAX_CHAR = 15;

    User() = default;
    explicit User(std::string uid); // sets both login times to now

    void UpdateWithUser(const User& other); // copies name, avatar, login times, XP and tags
    void UpdateServerInfo(struct PlayerRecord record) { PlayerRecord = std::move(record); }
    void UpdateXP(int xp) { XP = xp; }

    DateTime FirstLogin() const;
    DateTime LastLogin() const;
    DateTime LastTimeSeenOnline() const;
    bool HasInfo() const { return !PlayerName.empty(); }
    bool HasTag(std::string_view tag) const;
    bool IsOnline(DateTime now) const; // true if seen in a room in the last 5 minutes

    std::optional<struct PlayerRecord> PlayerRecord; // null until a search has found the player

    // Both functions set Platform and Version to those of this device, even for other players.
    void BeforeWriting();
    void AfterReading();

private:
    std::set<std::string> _tagsSet;
};

struct UserList {
    std::vector<User> Users;
    void Fields(auto& field) { field("Users", Users); }
};

struct UserExtension {
    static uint16_t GetAvatarParam(std::string_view avatar, int paramIndex); // 0 if the gear id is missing or invalid
    static uint16_t GetFisherHashedId(const User& user) { return GetAvatarParam(user.PlayerAvatar, 0); }
    static uint16_t GetHatHashedId(const User& user) { return GetAvatarParam(user.PlayerAvatar, 1); }
    static uint16_t GetFrameHashedId(const User& user) { return GetAvatarParam(user.PlayerAvatar, 2); }
    static std::string BuildAvatarId(uint16_t fisherHashedId, uint16_t hatHashedId, uint16_t frameHashedId);
};

}
