// Friendship is mutual: both players' lists change together. As strangers can add anybody, the server also stores which
// friends a player has chosen: by adding them, by inviting them, or by following them into a room.

#include "backend/friend.h"
#include "engine/net/rate_limiter.h"
#include "server/rest/attempt_limiter.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

// Maximum number of friends who have added the player, but whom the player hasn't chosen in return. Otherwise,
// strangers could fill the player's list of friends.
constexpr int64_t MOST_NOT_CHOSEN = 20;
// How many times a day players at one address can add the same player at another address. Otherwise, somebody could
// make many guest accounts, and add a player with each of them.
constexpr int MOST_FROM_AN_ADDRESS = 5;
// Maximum number of removed friends that the server remembers for each player. Otherwise, a few thousand guest accounts
// could fill the disk by adding and removing each other.
constexpr int MOST_REMOVED = 200;

struct FriendRecord {
    std::string Uid;
    UserRecord PublicUser;
    void Fields(auto& field) {
        field("Uid", Uid);
        field("PublicUser", PublicUser);
    }
};

struct FriendRecords {
    std::vector<FriendRecord> Friends;
    void Fields(auto& field) { field("Friends", Friends); }
};

}

bool ChooseFriend(Store& store, const std::string& uid, const std::string& other) {
    return store.Change("UPDATE friends SET is_chosen = 1 WHERE uid = ? AND friend = ?", {uid, other});
}

void AddFriends(Router& router, Backend& backend) {
    constexpr double DAY = 86400; // seconds
    Store& store = backend.Data;
    auto record = [&store](const std::string& uid) {
        return FriendRecord{uid, PublicPart(FindUser(store, uid).value_or(UserRecord{}))};
    };

    // The address from which each player last fetched the list of friends. Clients do so when they start, and when the
    // player opens the friends menu, which shows the code to share. Once a day, the table is emptied, because it would
    // grow with each new account.
    struct Addresses {
        std::unordered_map<std::string, std::string> ByPlayer;
        double End = 0;
    };
    auto addresses = std::make_shared<Addresses>();
    router.Add("GET", "/user/friends/*", Access::Owner, [=, &store](const Call& call) {
        if (Clock::Seconds() > addresses->End) *addresses = {.End = Clock::Seconds() + DAY};
        addresses->ByPlayer[call.Uid] = call.Caller;
        FriendRecords list;
        for (const Row& row : store.Select("SELECT friend FROM friends WHERE uid = ?", {call.Uid}))
            list.Friends.push_back(record(row.Text(0)));
        return list.Friends.empty() ? Status(404) : Json(list);
    });

    auto addLimiter = std::make_shared<AttemptLimiter>(MOST_FROM_AN_ADDRESS, DAY);
    auto neighbourLimiter = std::make_shared<AttemptLimiter>(FriendList::MaxFriendsCount, DAY);
    router.Add("POST", "/user/friends/*", Access::Owner, [=, &store, &backend](const Call& call) {
        FriendRecord wanted;
        FromJson(call.Body, wanted);
        if (wanted.Uid == call.Uid || !FindUser(store, wanted.Uid)) return Status(404);
        if (ChooseFriend(store, call.Uid, wanted.Uid)) return Json(record(wanted.Uid), 201);
        // Reset the daily limit on how often players at the caller's present address can add the caller. For example,
        // so many pupils may have added their teacher from the school's address that the limit is reached. Once the
        // teacher adds one pupil, the others can add the teacher again.
        for (auto& limiter : {addLimiter, neighbourLimiter}) limiter->Renew(call.Caller + " " + call.Uid);
        store.Change("DELETE FROM removed_friends WHERE uid = ? AND friend = ?", {call.Uid, wanted.Uid});
        if (!store.Select("SELECT 1 FROM removed_friends WHERE uid = ? AND friend = ?", {wanted.Uid, call.Uid}).empty())
            return Status(403); // the other player has ended this friendship, and only that player can renew it
        for (const std::string& uid : {call.Uid, wanted.Uid})
            if (store.Select("SELECT COUNT(*) FROM friends WHERE uid = ?", {uid})[0].Number(0) >=
                FriendList::MaxFriendsCount)
                return Status(403);
        auto notChosen = store.Select("SELECT COUNT(*) FROM friends WHERE uid = ? AND NOT is_chosen", {wanted.Uid});
        if (notChosen[0].Number(0) >= MOST_NOT_CHOSEN) return Status(403);
        // If both players are at the same address, the daily limit is higher, because in a school class, all pupils may
        // add the teacher. If there are more than MOST_NOT_CHOSEN pupils, the check above refuses some of them, but the
        // teacher can still add them. Without a limit, somebody at this address could make one guest account after
        // another, and send an invitation from each. It covers the player's screen.
        auto home = addresses->ByPlayer.find(wanted.Uid);
        bool isNeighbour = home != addresses->ByPlayer.end() && home->second == call.Caller;
        if (!RateLimiter::IsThisMachine(call.Caller) &&
            !(isNeighbour ? neighbourLimiter : addLimiter)->Take(call.Caller + " " + wanted.Uid))
            return Status(403);
        store.Change("INSERT INTO friends (uid, friend, is_chosen) VALUES (?1, ?2, 1), (?2, ?1, 0)",
                     {call.Uid, wanted.Uid});
        backend.Rooms.BroadcastPlayerInfo(call.Uid);
        return Json(record(wanted.Uid), 201);
    });

    auto one = [=, &store](const Call& call) {
        auto rows = store.Select("SELECT friend FROM friends WHERE uid = ? AND friend = ?", {call.Uid, call.Ids[1]});
        return rows.empty() ? Status(404) : Json(record(call.Ids[1]));
    };
    router.Add("GET", "/user/friends/*/*", Access::Owner, one);
    router.Add("PUT", "/user/friends/*/*", Access::Owner, one); // changes nothing: players cannot edit their friends

    router.Add("DELETE", "/user/friends/*/*", Access::Owner, [&](const Call& call) {
        int removed = store.Change("DELETE FROM friends WHERE (uid = ?1 AND friend = ?2) OR (uid = ?2 AND friend = ?1)",
                                   {call.Uid, call.Ids[1]});
        // If the other player was quicker to end the friendship, still store that this player has ended it, too.
        if (!removed &&
            store.Select("SELECT 1 FROM removed_friends WHERE uid = ? AND friend = ?", {call.Ids[1], call.Uid}).empty())
            return Status(404);
        store.Change("INSERT OR IGNORE INTO removed_friends (uid, friend) VALUES (?, ?)", {call.Uid, call.Ids[1]});
        // If there are too many, forget another one, chosen at random. Otherwise, the friend who has just been removed
        // could add the player again at once.
        store.Change("DELETE FROM removed_friends WHERE uid = ?1 AND friend IN (SELECT friend FROM removed_friends "
                     "WHERE uid = ?1 AND friend != ?2 ORDER BY RANDOM() LIMIT -1 OFFSET ?3)",
                     {call.Uid, call.Ids[1], MOST_REMOVED - 1});
        backend.Rooms.BroadcastPlayerInfo(call.Uid);
        return Status(200);
    });
}

}
