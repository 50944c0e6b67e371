// What the client knows about other players: friends, public profiles, and who is online. Changes are reported through
// its events.
#pragma once

#include "backend/backend_sink.h"
#include "backend/social/social_platform.h"
#include "backend/social_api.h"
#include "engine/net/rate_limiter.h"

#include <map>
#include <set>

namespace tidewake {

class BackendContext;
class DeepLinkManager;
class SocialService;

using Users = std::vector<std::shared_ptr<User>>;

struct SocialEvents {
    Event<const Users&> UsersReceivedEvent; // may pass an empty list; may be raised before the requesting call returns
    Event<> GetUsersFailedEvent;
    Event<const Friend&> FriendAddedEvent, FriendRemovedEvent; // the other player can end a friendship, too
    Event<const std::string&> FriendAddedErrorEvent, FriendRemovedErrorEvent, AlreadyFriendEvent, FriendNotFoundEvent,
        FriendLimitReachedEvent;
    Event<const std::vector<Friend>&> FriendListReceivedEvent; // most recently online first
    Event<> FriendYourselfEvent;
};

class SocialManager : public Component {
public:
    SocialManager& Setup(BackendContext& backend, SocialAPI socialAPI, std::shared_ptr<const Session> session,
                         SocialService& socialService, DeepLinkManager& deepLinkManager);
    SocialEvents& Events() { return _events; }

    // Adds friends from links that the player opens. Stops when teller, which shows the result, is destroyed.
    void FollowLinks(const Tracked& teller);
    void FetchFriends();
    void AddFriend(const std::string& friendUID);
    void RemoveFriend(const std::string& uid);
    bool HasReachedFriendLimit() const { return int(_friendsById.size()) >= FriendList::MaxFriendsCount; }
    std::vector<Friend> GetFriends() const; // most recently online first
    bool IsFriend(const std::string& uid) const { return _friendsById.contains(uid); }
    const Friend* GetFriend(const std::string& uid) const; // null if not a friend

    // Returns null if the profile isn't known yet. In that case, requests the profile, and raises UsersReceivedEvent
    // when it has arrived.
    std::shared_ptr<User> GetPublicUser(const std::string& uid);
    Users GetPublicUsers(const std::vector<std::string>& uids);
    std::shared_ptr<User> GetCachedUser(const std::string& uid) const;
    // Requests this player's profile and the list of friends again, because they may have changed.
    void RefetchUser(const std::string& uid);
    void SearchPlayers(const std::vector<std::string>& uids); // requests where these players are now

private:
    void OnFriendGet(const std::vector<Friend>& friends);
    // Call before adding or removing a friend, and keep the result until the request has ended. Returns null if an
    // earlier request for the same player is still pending.
    std::shared_ptr<void> BeginChange(const std::string& uid);
    void OnFriendAdded(const Friend& added);
    void Remember(const std::string& uid, std::shared_ptr<User> user);
    void RequestPublicUsers(std::vector<std::string> uids);
    void RequestAllAfter(float seconds); // requests the friends and all outdated profiles after this delay
    void OnGetPlayersServerInfo(const std::vector<std::string>& uids, const std::vector<PlayerRecord>& players);
    void RegisterAlias(const std::string& socialId);
    void OnSocialPlatformLoggedIn(SocialPlatform, const std::string& socialId) { RegisterAlias(socialId); }
    // The returned handler calls "first" before it handles the failure itself.
    RequestFailed FailureHandler(std::function<void()> first = {});

    BackendContext* _backend = nullptr;
    std::optional<SocialAPI> _socialAPI;
    std::shared_ptr<const Session> _session;
    DeepLinkManager* _deepLinkManager = nullptr;
    SocialEvents _events;
    std::map<std::string, std::shared_ptr<User>> _usersById; // public profiles of other players
    std::set<std::string> _requestedUids;
    RateBudget _budget{1};              // limits the requests for the profiles of single players
    std::vector<std::string> _outdated; // players whose profiles RequestAllAfter will request again
    TaskHandle _asking;
    std::map<std::string, Friend> _friendsById;
    // Number of friends added and removed so far. If it has changed since a list of friends was requested, the list is
    // outdated.
    int _friendChanges = 0;
    // By player id. An entry expires when the request to add or remove this friend ends.
    std::map<std::string, std::weak_ptr<void>> _changes;
    std::set<std::string> _registeredAliases;
};

}
