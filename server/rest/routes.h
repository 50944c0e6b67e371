// The modules of the REST server, each in a file of its own.
#pragma once

#include "backend/user.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"
#include "server/rest/router.h"

namespace tidewake::server {

// What the REST modules need from the game server: where players are, where they can go, and ways to notify or
// disconnect them.
class RoomDirectory {
public:
    struct Place {
        std::string Room, Stage;
    };
    virtual ~RoomDirectory() = default;

    // Returns the room that this player will join. The wish is the id of a stage, a room or a friend. If it is empty,
    // the player returns to their last room or stage.
    virtual Place AssignRoom(const std::string& uid, const std::string& wish) = 0;
    virtual bool IsTooBusyFor(const std::string& uid) = 0; // always false for players who were in a room recently
    // True if the stage is in season, and the player has the tag that it requires, if any.
    virtual bool IsAvailableTo(const std::string& uid, const GameStageConfig& stage) = 0;
    // True if the stage is available to the player, and open at the player's level.
    virtual bool IsUnlockedFor(const std::string& uid, const GameStageConfig& stage) = 0;

    virtual bool IsAround(const std::string& uid) = 0;                     // true if in a room in the last 5 minutes
    virtual std::optional<Place> PlaceOf(const std::string& uid) = 0;      // the room that the player is in or joining
    virtual std::optional<double> SecondsAway(const std::string& uid) = 0; // empty if not seen since the server started
    virtual std::vector<std::pair<std::string, int>> PlayersByStage() = 0; // without simulated players

    // Makes others in the room reload this player's profile
    virtual void BroadcastPlayerInfo(const std::string& uid) = 0;
    virtual void Kick(const std::string& uid, DisconnectReason reason) = 0; // disconnects the player, if in a room
};

struct Backend {
    Store& Data;
    const GameDatabases& Tables;
    const ServerRules& Rules;
    RoomDirectory& Rooms;
    std::string Folder; // for outgoing mails, and for pictures from players' feedback
    int SocketPort;
    // The game server's URL for players. If empty, players connect to SocketPort at the address of this backend.
    std::string SocketUrl;
};

void AddSignIn(Router& router, Backend& backend); // sign-in as a guest, or with an e-mail or platform account
void AddUsers(Router& router, Backend& backend);  // login, names, public profiles
void AddFriends(Router& router, Backend& backend);
void AddInvitations(Router& router, Backend& backend); // invitations to friends, as push messages
void AddTokens(Router& router, Backend& backend);      // connect tokens, which let players into rooms
void AddStages(Router& router, Backend& backend);
void AddLeaderboards(Router& router, Backend& backend);
void AddMail(Router& router, Backend& backend);
void AddReports(Router& router, Backend& backend);   // reports about other players, and feedback
void AddTelemetry(Router& router, Backend& backend); // analytics and crash reports
inline constexpr auto MODULES = {AddSignIn, AddUsers,        AddFriends, AddInvitations, AddTokens,
                                 AddStages, AddLeaderboards, AddMail,    AddReports,     AddTelemetry};
void AddStaticFiles(Router& router);

// Shared by several modules
std::optional<UserRecord> FindUser(Store& store, const std::string& uid);
UserRecord PublicPart(UserRecord user);
// Marks the friend "other" as chosen by the player "uid". A friend who has added the player, but whom the player hasn't
// chosen, may be a stranger. Returns false if the two are not friends.
bool ChooseFriend(Store& store, const std::string& uid, const std::string& other);
std::string NewAccount(Store& store);                                 // returns the uid, which friends can type in
std::string CheckIdentityToken(Store& store, std::string_view token); // returns its user, or empty if it is invalid
// Deletes guest accounts that never joined a room, made a friend or linked a sign-in, and have no session from the last
// day: anybody can make thousands. Each call checks some accounts after "seen" and returns the last one, to be passed
// to the next call, or 0 if there are no more.
int64_t ForgetGuests(Store& store, int64_t seen);
std::array<int, 3> VersionNumbers(const std::string& version); // for comparing; as text, 1.10 would come before 1.9
}
