// A friend of the player, with the public part of the friend's account.
#pragma once

#include "backend/user.h"

namespace tidewake {

struct Friend {
    std::string Uid;
    std::shared_ptr<User> PublicUser = std::make_shared<User>(); // shared by everything that shows this player

    Friend() = default;
    explicit Friend(const std::string& uid) : Uid(uid), PublicUser(std::make_shared<User>(uid)) {}

    void Fields(auto& field) {
        field("Uid", Uid);
        field("PublicUser", *PublicUser);
    }
    const std::string& PlayerName() const { return PublicUser->PlayerName; }
    DateTime LastLogin() const { return PublicUser->LastLogin(); }
    DateTime LastTimeSeenOnline() const { return PublicUser->LastTimeSeenOnline(); }
    bool IsOnline(DateTime now) const { return PublicUser->IsOnline(now); }

    bool IsInRoom() const { return PublicUser->PlayerRecord && !PublicUser->PlayerRecord->RoomID.empty(); }

    // For std::stable_sort: friends in a room first, then the most recently seen. Friends in a room count as equal.
    // Otherwise, they would swap places with every update, while the player taps on one of them.
    static bool SortByLastSeenOnline(const Friend& a, const Friend& b) {
        if (a.IsInRoom() || b.IsInRoom()) return a.IsInRoom() && !b.IsInRoom();
        return b.LastTimeSeenOnline() < a.LastTimeSeenOnline();
    }
};

struct FriendList {
    static constexpr int MaxFriendsCount = 30;

    std::vector<Friend> Friends;
    void Fields(auto& field) { field("Friends", Friends); }
};

}
