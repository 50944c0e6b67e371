#include "backend/social_api.h"

namespace tidewake {

void SocialAPI::Search(const Session& session, const char* path, const std::vector<std::string>& ids,
                       UsersReceived onSuccess, RequestFailed onError) const {
    Send({.Path = path, .Ids = {ids}, .Login = &session}, onError, Reads<UserList>([onSuccess](UserList found) {
             std::vector<std::shared_ptr<User>> users;
             for (User& user : found.Users) users.push_back(std::make_shared<User>(std::move(user)));
             onSuccess(users);
         }));
}

void SocialAPI::GetPublicUsers(const Session& session, const std::vector<std::string>& userUids,
                               UsersReceived onSuccess, RequestFailed onError) const {
    Search(session, "/users/search/{0}", userUids, onSuccess, onError);
}

void SocialAPI::GetPublicUsersByAlias(const Session& session, const std::vector<std::string>& socialIds,
                                      UsersReceived onSuccess, RequestFailed onError) const {
    Search(session, "/alias/search/{0}", socialIds, onSuccess, onError);
}

void SocialAPI::RegisterAlias(const Session& session, const std::string& socialId, Callback<> onSuccess,
                              RequestFailed onError) const {
    Send({.Method = "POST", .Path = "/alias", .Login = &session, .Body = socialId}, onError, NeedsNoBody(onSuccess));
}

void SocialAPI::GetFriends(const Session& session, Callback<const std::vector<Friend>&> onSuccess,
                           RequestFailed onError) const {
    Send({.Path = "/friends/{0}", .Ids = {session.Uid}, .Login = &session, .Expected = {200, 404}}, onError,
         Reads<FriendList>([onSuccess](const FriendList& list) { onSuccess(list.Friends); }));
}

void SocialAPI::AddFriend(const Session& session, const std::string& friendUid, FriendReceived onSuccess,
                          Callback<const std::string&> onFriendNotFound, Callback<> onFriendLimitReached,
                          RequestFailed onError) const {
    Send({.Method = "POST",
          .Path = "/friends/{0}",
          .Ids = {session.Uid},
          .Login = &session,
          .Body = ToJson(Friend(friendUid)),
          .Expected = {201, 403, 404}},
         onError, [=](const BackendRequest& reply) {
             Friend added;
             if (reply.GetStatusCode() == 404)
                 onFriendNotFound(friendUid);
             else if (reply.GetStatusCode() == 403)
                 onFriendLimitReached();
             else if (Read(reply, added))
                 onSuccess(added);
             else
                 return false;
             return true;
         });
}

void SocialAPI::GetFriend(const Session& session, const Friend& friendToGet, FriendReceived onSuccess,
                          RequestFailed onError) const {
    Send({.Path = "/friends/{0}/{1}", .Ids = {session.Uid, friendToGet.Uid}, .Login = &session}, onError,
         NeedsNoBody([=] { onSuccess(friendToGet); }));
}

void SocialAPI::UpdateFriend(const Session& session, const Friend& friendToUpdate, FriendReceived onSuccess,
                             RequestFailed onError) const {
    Send({.Method = "PUT",
          .Path = "/friends/{0}/{1}",
          .Ids = {session.Uid, friendToUpdate.Uid},
          .Login = &session,
          .Body = ToJson(friendToUpdate),
          .Expected = {200, 404}},
         onError, NeedsNoBody([=] { onSuccess(friendToUpdate); }));
}

void SocialAPI::RemoveFriend(const Session& session, const Friend& friendToRemove, FriendReceived onSuccess,
                             RequestFailed onError) const {
    Send({.Method = "DELETE",
          .Path = "/friends/{0}/{1}",
          .Ids = {session.Uid, friendToRemove.Uid},
          .Login = &session,
          .Expected = {200, 404}},
         onError, NeedsNoBody([=] { onSuccess(friendToRemove); }));
}

}
