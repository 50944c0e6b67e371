#include "accounts_services/friends/social_manager.h"

#include "app/notices/deep_link_manager.h"
#include "app/shell/backend_context.h"
#include "backend/social/social_service.h"
#include "backend/token_manager.h"

namespace tidewake {

SocialManager& SocialManager::Setup(BackendContext& backend, SocialAPI socialAPI,
                                    std::shared_ptr<const Session> session, SocialService& socialService,
                                    DeepLinkManager& deepLinkManager) {
    _backend = &backend;
    _socialAPI = std::move(socialAPI);
    _session = std::move(session);
    FetchFriends();
    for (SocialPlatform platform : socialService.PlatformSupported())
        if (ISocialPlatform* known = socialService.GetPlatform(platform); known && socialService.IsLoggedIn(platform))
            RegisterAlias(known->UserId());
    socialService.Events().SocialPlatformLoggedInEvent.Join(*this, &SocialManager::OnSocialPlatformLoggedIn);
    _deepLinkManager = &deepLinkManager;
    return *this;
}

void SocialManager::FollowLinks(const Tracked& teller) {
    _deepLinkManager->Handlers.Register(teller, [this](const LinkData& data) {
        auto found = data.find("addfriend");
        if (found == data.end()) return false;
        AddFriend(found->second);
        // The link is handled even if the request fails. Otherwise, the next session would handle it again, and could
        // add a friend whom the player has removed by then.
        return true;
    });
}

// Handles a failed request: runs the given function and, 5 seconds later, requests the friends and missing names again.
// The server may have done what was requested, even though its reply was lost.
RequestFailed SocialManager::FailureHandler(std::function<void()> first) {
    return {*this, [this, first](const BackendRequest& br) {
                if (first) first();
                if (br.GetStatusCode() != 401) RequestAllAfter(5);
                _backend->Error(*_socialAPI, br);
            }};
}

void SocialManager::FetchFriends() {
    _socialAPI->GetFriends(*_session,
                           {*this,
                            [this, asked = _friendChanges](const std::vector<Friend>& friends) {
                                if (asked != _friendChanges) return FetchFriends();
                                OnFriendGet(friends);
                            }},
                           FailureHandler());
}

void SocialManager::Remember(const std::string& uid, std::shared_ptr<User> user) {
    std::shared_ptr<User>& known = _usersById[uid];
    if (known) user->PlayerRecord = known->PlayerRecord; // kept until SearchPlayers receives a new one
    known = std::move(user);
    if (auto found = _friendsById.find(uid); found != _friendsById.end()) found->second.PublicUser = known;
}

void SocialManager::OnFriendGet(const std::vector<Friend>& friends) {
    auto before = std::exchange(_friendsById, {});
    std::vector<std::string> uids;
    for (const Friend& known : friends) {
        _friendsById[known.Uid] = known;
        Remember(known.Uid, known.PublicUser);
        uids.push_back(known.Uid);
    }
    for (auto& [uid, gone] : before)
        if (!IsFriend(uid)) _events.FriendRemovedEvent.Raise(gone);
    SearchPlayers(uids); // call this even without friends, because the event that follows updates the menus
}

std::shared_ptr<void> SocialManager::BeginChange(const std::string& uid) {
    std::weak_ptr<void>& change = _changes[uid];
    if (!change.expired()) return {};
    std::shared_ptr<void> begun = std::make_shared<bool>();
    change = begun;
    return begun;
}

void SocialManager::AddFriend(const std::string& friendUID) {
    if (HasReachedFriendLimit()) return _events.FriendLimitReachedEvent.Raise(friendUID);
    if (friendUID == _backend->CurrentUser()->Uid) return _events.FriendYourselfEvent.Raise();
    std::shared_ptr<void> change = BeginChange(friendUID);
    if (!change) return;
    _socialAPI->AddFriend(
        *_session, friendUID, {*this, &SocialManager::OnFriendAdded},
        {*this, [this](const std::string& uid) { _events.FriendNotFoundEvent.Raise(uid); }},
        {*this, [this, friendUID] { _events.FriendLimitReachedEvent.Raise(friendUID); }},
        FailureHandler([this, friendUID, change] { _events.FriendAddedErrorEvent.Raise(friendUID); }));
}

void SocialManager::OnFriendAdded(const Friend& added) {
    if (IsFriend(added.Uid)) return _events.AlreadyFriendEvent.Raise(added.Uid);
    ++_friendChanges;
    _friendsById[added.Uid] = added;
    Remember(added.Uid, added.PublicUser);
    SearchPlayers({added.Uid});
    _events.FriendAddedEvent.Raise(added);
}

void SocialManager::RemoveFriend(const std::string& uid) {
    std::shared_ptr<void> change = IsFriend(uid) ? BeginChange(uid) : nullptr;
    if (!change) return;
    Friend gone = _friendsById.extract(uid).mapped(); // removed from the list at once, without waiting for the backend
    ++_friendChanges;
    _socialAPI->RemoveFriend(*_session, gone,
                             {*this,
                              [this, gone, change](const Friend&) {
                                  ++_friendChanges;
                                  // A list received in the meantime may still contain the friend.
                                  _friendsById.erase(gone.Uid);
                                  _events.FriendRemovedEvent.Raise(gone);
                              }},
                             FailureHandler([this, gone] {
                                 _friendsById.emplace(gone.Uid, gone); // the removal has failed, so restore the friend
                                 _events.FriendRemovedErrorEvent.Raise(gone.Uid);
                             }));
}

std::vector<Friend> SocialManager::GetFriends() const {
    std::vector<Friend> friends;
    for (auto& [uid, known] : _friendsById) friends.push_back(known);
    std::stable_sort(friends.begin(), friends.end(), Friend::SortByLastSeenOnline);
    return friends;
}

const Friend* SocialManager::GetFriend(const std::string& uid) const {
    auto found = _friendsById.find(uid);
    return found == _friendsById.end() ? nullptr : &found->second;
}

std::shared_ptr<User> SocialManager::GetCachedUser(const std::string& uid) const {
    if (_backend->CurrentUser() && uid == _backend->CurrentUser()->Uid) return _backend->CurrentUser();
    auto found = _usersById.find(uid);
    return found == _usersById.end() ? nullptr : found->second;
}

std::shared_ptr<User> SocialManager::GetPublicUser(const std::string& uid) {
    std::shared_ptr<User> known = GetCachedUser(uid);
    if (known) return known;
    // Request only the first few names at once, and all others together a second later. Otherwise, somebody could send
    // many new guests into a room, and the server would disconnect everyone there for sending too many requests.
    if (!_requestedUids.contains(uid) && _budget.Spend(2) != 0)
        RefetchUser(uid);
    else
        RequestPublicUsers({uid});
    return nullptr;
}

Users SocialManager::GetPublicUsers(const std::vector<std::string>& uids) {
    Users known;
    std::vector<std::string> unknown;
    for (const std::string& uid : uids)
        if (auto user = GetCachedUser(uid))
            known.push_back(user);
        else
            unknown.push_back(uid);
    if (!unknown.empty()) RequestPublicUsers(unknown);
    return known;
}

void SocialManager::RequestPublicUsers(std::vector<std::string> uids) {
    std::erase_if(uids, [this](const std::string& uid) { return !_requestedUids.insert(uid).second; });
    if (uids.empty()) return _events.UsersReceivedEvent.Raise({});
    _socialAPI->GetPublicUsers(*_session, uids,
                               {*this,
                                [this, uids](const Users& users) {
                                    for (auto& user : users) {
                                        Remember(user->Uid, user);
                                        _requestedUids.erase(user->Uid);
                                    }
                                    SearchPlayers(uids);
                                }},
                               FailureHandler([this, uids] {
                                   _outdated.insert(_outdated.end(), uids.begin(), uids.end());
                                   _events.GetUsersFailedEvent.Raise();
                               }));
}

void SocialManager::RefetchUser(const std::string& uid) {
    _outdated.push_back(uid);
    RequestAllAfter(1); // seconds; with many friends, the server doesn't accept such large requests more often
}

// Requests the friends and all outdated profiles together, after this many seconds. Further calls until then do
// nothing. This limits the requests, even if many players join at once, somebody keeps changing names, or the
// connection is lost for long.
void SocialManager::RequestAllAfter(float seconds) {
    if (_asking) return;
    After(_asking, Seconds(seconds), [this] {
        // Request the outdated profiles even if an earlier request for them is pending, because its reply may already
        // be outdated.
        for (const std::string& uid : _outdated) _requestedUids.erase(uid);
        RequestPublicUsers(std::exchange(_outdated, {}));
        FetchFriends();
    });
}

void SocialManager::SearchPlayers(const std::vector<std::string>& uids) {
    // Token() is null only during the login, when there is nobody to search for yet. If the search fails, continue as
    // if it had found nobody. Without this handler, a failure would show a fatal error.
    if (TokenManager* token = _backend->Token())
        token->SearchPlayers(uids, {*this, &SocialManager::OnGetPlayersServerInfo},
                             Callback<>(*this, [this, uids] { OnGetPlayersServerInfo(uids, {}); }));
}

void SocialManager::OnGetPlayersServerInfo(const std::vector<std::string>& uids,
                                           const std::vector<PlayerRecord>& players) {
    for (const PlayerRecord& player : players)
        if (auto found = _usersById.find(player.UID); found != _usersById.end())
            found->second->UpdateServerInfo(player);
    if (std::ranges::any_of(uids, [this](const std::string& uid) { return IsFriend(uid); }))
        _events.FriendListReceivedEvent.Raise(GetFriends());
    Users users;
    for (const std::string& uid : uids)
        if (auto user = GetCachedUser(uid)) users.push_back(user);
    _events.UsersReceivedEvent.Raise(users);
}

void SocialManager::RegisterAlias(const std::string& socialId) {
    if (socialId.empty() || _registeredAliases.contains(socialId)) return;
    _socialAPI->RegisterAlias(*_session, socialId, {*this, [this, socialId] { _registeredAliases.insert(socialId); }},
                              FailureHandler());
}

}
