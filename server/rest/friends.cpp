// Friendship is mutual: both lists change together.

#include "backend/friend.h"
#include "server/rest/routes.h"

namespace tidewake::server {

namespace {

constexpr int64_t MOST_ADDED_BY_OTHERS = 20; // strangers cannot fill somebody's list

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

bool AreFriends(Store& store, const std::string& a, const std::string& b) {
    return !store.Select("SELECT 1 FROM friends WHERE uid = ? AND friend = ?", {a, b}).empty();
}

void AddFriends(Router& router, Backend& backend) {
    Store& store = backend.Data;
    auto record = [&store](const std::string& uid) {
        return FriendRecord{uid, PublicPart(FindUser(store, uid).value_or(UserRecord{}))};
    };

    router.Add("GET", "/user/friends/*", Access::Owner, [=, &store](const Call& call) {
        FriendRecords list;
        for (const Row& row : store.Select("SELECT friend FROM friends WHERE uid = ?", {call.Uid}))
            list.Friends.push_back(record(row.Text(0)));
        return list.Friends.empty() ? Status(404) : Json(list);
    });

    router.Add("POST", "/user/friends/*", Access::Owner, [=, &store](const Call& call) {
        FriendRecord wanted;
        FromJson(call.Body, wanted);
        if (wanted.Uid == call.Uid || !FindUser(store, wanted.Uid)) return Status(404);
        if (AreFriends(store, call.Uid, wanted.Uid)) return Json(record(wanted.Uid), 201);
        for (const std::string& uid : {call.Uid, wanted.Uid})
            if (store.Select("SELECT COUNT(*) FROM friends WHERE uid = ?", {uid})[0].Number(0) >=
                FriendList::MaxFriendsCount)
                return Status(403);
        auto addedByOthers =
            store.Select("SELECT COUNT(*) FROM friends own JOIN friends other ON other.uid = own.friend "
                         "AND other.friend = own.uid WHERE own.uid = ? AND other.rowid < own.rowid",
                         {wanted.Uid});
        if (addedByOthers[0].Number(0) >= MOST_ADDED_BY_OTHERS) return Status(403);
        // The row of who adds the other comes first; above, that tells who did.
        store.Change("INSERT INTO friends (uid, friend) VALUES (?1, ?2), (?2, ?1)", {call.Uid, wanted.Uid});
        return Json(record(wanted.Uid), 201);
    });

    auto one = [=, &store](const Call& call) {
        return AreFriends(store, call.Uid, call.Ids[1]) ? Json(record(call.Ids[1])) : Status(404);
    };
    router.Add("GET", "/user/friends/*/*", Access::Owner, one);
    router.Add("PUT", "/user/friends/*/*", Access::Owner, one); // nothing of a friend is the player's to change

    router.Add("DELETE", "/user/friends/*/*", Access::Owner, [&store](const Call& call) {
        int removed = store.Change("DELETE FROM friends WHERE (uid = ?1 AND friend = ?2) OR (uid = ?2 AND friend = ?1)",
                                   {call.Uid, call.Ids[1]});
        return Status(removed ? 200 : 404);
    });
}

}
