// The other players as the client knows them: friends, public profiles, and who is online. Everything it finds out
// travels on its events.
#pragma once

#include "backend/backend_sink.h"
#include "backend/social/social_platform.h"
#include "backend/social_api.h"
#include "engine/net/callers.h"

#include <map>
#include <set>

namespace tidewake {

class BackendContext;
class DeepLinkManager;
class SocialService;

using Users = std::vector<std::shared_ptr<User>>;

struct SocialEvents {
    Event<const Users&> UsersReceivedEvent; // also empty, also from inside a question
    Event<> GetUsersFailedEvent;
    Event<const Friend&> FriendAddedEvent, FriendRemovedEvent; // the latter also by the other one
    Event<const std::string&> FriendAddedErrorEvent, FriendRemovedErrorEvent, AlreadyFriendEvent, FriendNotFoundEvent,
        FriendLimitReachedEvent;
    Event<const std::vector<Friend>&> FriendListReceivedEvent; // latest seen first
    Event<> FriendYourselfEvent;
};

class SocialManager : public Component {
public:
    SocialManager& Setup(BackendContext& backend, SocialAPI socialAPI, std::shared_ptr<const Session> session,
                         SocialService& socialService, DeepLinkManager& deepLinkManager);
    SocialEvents& Events() { return _events; }

    void FollowLinks(const Tracked& teller); // as long as it is there to tell the player what comes of them
    void FetchFriends();
    void AddFriend(const std::string& friendUID);
    void RemoveFriend(const std::string& uid);
    bool HasReachedFriendLimit() const { return int(_friendsById.size()) >= FriendList::MaxFriendsCount; }
    std::vector<Friend> GetFriends() const; // latest seen first
    bool IsFriend(const std::string& uid) const { return _friendsById.contains(uid); }
    const Friend* GetFriend(const std::string& uid) const; // none when it is no friend

    // None at first for whom nobody has asked yet; the profile arrives later through the event.
    std::shared_ptr<User> GetPublicUser(const std::string& uid);
    Users GetPublicUsers(const std::vector<std::string>& uids);
    std::shared_ptr<User> GetCachedUser(const std::string& uid) const;
    void AskAnew(const std::string& uid); // he may have a new name, have become a friend, or be none any more
    void SearchPlayers(const std::vector<std::string>& uids); // where they are now

private:
    void OnFriendGet(const std::vector<Friend>& friends);
    std::shared_ptr<void> BeginChange(const std::string& uid); // none while another is not answered yet
    void OnFriendAdded(const Friend& added);
    void Remember(const std::string& uid, std::shared_ptr<User> user);
    void RequestPublicUsers(std::vector<std::string> uids);
    void AskAll(float seconds); // after so many, for friends and for who is outdated
    void OnGetPlayersServerInfo(const std::vector<std::string>& uids, const std::vector<PlayerRecord>& players);
    void RegisterAlias(const std::string& socialId);
    void OnSocialPlatformLoggedIn(SocialPlatform, const std::string& socialId) { RegisterAlias(socialId); }
    RequestFailed ToSink(std::function<void()> first = {});

    BackendContext* _backend = nullptr;
    std::optional<SocialAPI> _socialAPI;
    std::shared_ptr<const Session> _session;
    DeepLinkManager* _deepLinkManager = nullptr;
    SocialEvents _events;
    std::map<std::string, std::shared_ptr<User>> _usersById; // public records; never the own one
    std::set<std::string> _requestedUids;
    Pace _pace{1};                      // of questions for a single name
    std::vector<std::string> _outdated; // to be asked for anew, all at once
    TaskHandle _asking;
    std::map<std::string, Friend> _friendsById;
    int _friendChanges = 0; // a list that was asked for before the latest one is out of date
    std::map<std::string, std::weak_ptr<void>> _changes; // of each who is being added or removed, held by the request
    std::set<std::string> _registeredAliases;
};

}
