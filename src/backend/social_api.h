// The calls of the backend's module "user" that connect players: public profiles, aliases, friends. UserAPI has the
// module's other calls.
#pragma once

#include "backend/backend_api.h"
#include "backend/friend.h"

namespace tidewake {

class SocialAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "user"; }

    using UsersReceived = Callback<const std::vector<std::shared_ptr<User>>&>;
    using FriendReceived = Callback<const Friend&>;

    void GetPublicUsers(const Session& session, const std::vector<std::string>& userUids, UsersReceived onSuccess,
                        RequestFailed onError) const;
    void GetPublicUsersByAlias(const Session& session, const std::vector<std::string>& socialIds,
                               UsersReceived onSuccess, RequestFailed onError) const;
    // An alias is the player's id on a game platform. Friends on that platform find the player by it.
    void RegisterAlias(const Session& session, const std::string& socialId, Callback<> onSuccess,
                       RequestFailed onError) const;

    void GetFriends(const Session& session, Callback<const std::vector<Friend>&> onSuccess,
                    RequestFailed onError) const;
    void AddFriend(const Session& session, const std::string& friendUid, FriendReceived onSuccess,
                   Callback<const std::string&> onFriendNotFound, Callback<> onFriendLimitReached,
                   RequestFailed onError) const;
    void GetFriend(const Session& session, const Friend& friendToGet, FriendReceived onSuccess,
                   RequestFailed onError) const;
    void UpdateFriend(const Session& session, const Friend& friendToUpdate, FriendReceived onSuccess,
                      RequestFailed onError) const;
    void RemoveFriend(const Session& session, const Friend& friendToRemove, FriendReceived onSuccess,
                      RequestFailed onError) const;

private:
    void Search(const Session& session, const char* path, const std::vector<std::string>& ids, UsersReceived onSuccess,
                RequestFailed onError) const;
};

}
