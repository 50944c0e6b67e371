// The modules of the REST server, each in a file of its own.
#pragma once

#include "backend/user.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"
#include "server/rest/router.h"

namespace tidewake::server {

// Where the players are and where they can go, and a way to tell who is with them. The game server answers this.
class RoomDirectory {
public:
    struct Place {
        std::string Room, Stage;
    };
    virtual ~RoomDirectory() = default;

    // Where this player comes out who wishes to a stage, into a room or to a friend, each by its id; without a wish, to
    // where he was last.
    virtual Place WayIn(const std::string& uid, const std::string& wish) = 0;
    virtual bool IsTooBusyFor(const std::string& uid) = 0;                            // never for those who are around
    virtual bool IsOnOffer(const std::string& uid, const GameStageConfig& stage) = 0; // now, and to this player
    virtual bool IsOpenTo(const std::string& uid, const GameStageConfig& stage) = 0;  // on offer, and within his level

    virtual bool IsAround(const std::string& uid) = 0;                     // plays, or did so minutes ago
    virtual std::optional<Place> PlaceOf(const std::string& uid) = 0;      // or his goal, on the way; none: in no room
    virtual std::optional<double> SecondsAway(const std::string& uid) = 0; // none: never here since the server began
    virtual std::vector<std::pair<std::string, int>> PlayersByStage() = 0;

    virtual void IntroduceAnew(const std::string& uid) = 0; // to the others there: his name or his friends have changed
    virtual void SendAway(const std::string& uid, DisconnectReason reason) = 0; // if he is at sea
};

struct Backend {
    Store& Data;
    const GameDatabases& Tables;
    const ServerRules& Rules;
    RoomDirectory& Rooms;
    std::string Folder; // for mails to players
    int SocketPort;
    std::string SocketUrl; // where players are sent to; without it, to that port of the address they have called
};

void AddSignIn(Router& router, Backend& backend); // module "auth": who somebody is
void AddUsers(Router& router, Backend& backend);  // login, names, public profiles
void AddFriends(Router& router, Backend& backend);
void AddInvitations(Router& router, Backend& backend); // and the push messages that bring them
void AddTokens(Router& router, Backend& backend);      // the way into a room
void AddStages(Router& router, Backend& backend);
void AddLeaderboards(Router& router, Backend& backend);
void AddMail(Router& router, Backend& backend);
void AddReports(Router& router, Backend& backend);   // of other players, and feedback
void AddTelemetry(Router& router, Backend& backend); // analytics and crashes
inline constexpr auto MODULES = {AddSignIn, AddUsers,        AddFriends, AddInvitations, AddTokens,
                                 AddStages, AddLeaderboards, AddMail,    AddReports,     AddTelemetry};
void AddStaticFiles(Router& router);

// Shared by several modules
std::optional<UserRecord> FindUser(Store& store, const std::string& uid);
UserRecord PublicPart(UserRecord user);
// This player wants the other to be his friend, who may have become one without being asked. False when he is none.
bool ChooseFriend(Store& store, const std::string& uid, const std::string& other);
std::string NewAccount(Store& store);                                 // its code, which friends can type
std::string CheckIdentityToken(Store& store, std::string_view token); // the user it proves; empty when it is no good
// Removes guests who never came to sea and were not seen for a day: anybody can make thousands. It looks at some of the
// accounts behind the one that it has seen last, and answers how far it has come; 0: nobody is left.
int64_t ForgetGuests(Store& store, int64_t seen);
std::array<int, 3> VersionNumbers(const std::string& version); // as text, 1.10 would come before 1.9

}
