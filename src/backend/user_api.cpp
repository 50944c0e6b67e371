#include "backend/user_api.h"

namespace tidewake {

void UserAPI::Login(const std::string& cloudAuthToken, const std::string& pushToken, const Session* previous,
                    LoggedIn onLogin, Callback<const std::string&> onUpdateRequired, RequestFailed onError) const {
    LoginRequest body{{}, User(""), cloudAuthToken};
    if (previous) body.Session = *previous;
    body.User.DeviceToken = pushToken;
    Send({.Method = "POST",
          .Path = "/login",
          .Body = ToJson(body),
          .Expected = {200, 403},
          .Priority = RequestPriority::Blocking},
         onError, [onLogin, onUpdateRequired](const BackendRequest& reply) {
             if (reply.GetStatusCode() == 403) {
                 onUpdateRequired(reply.GetResponse());
                 return true;
             }
             LoginResponse response;
             if (!Read(reply, response) || response.Session.Uid.empty() || response.Session.Token.empty()) return false;
             onLogin(std::make_shared<User>(std::move(response.User)),
                     std::make_shared<const Session>(std::move(response.Session)));
             return true;
         });
}

void UserAPI::UpdatePlayerInfo(const User& user, const Session& session, UserReceived onUpdated,
                               RequestFailed onError) const {
    Send({.Method = "PUT",
          .Path = "/playerinfo/{0}",
          .Ids = {user.Uid},
          .Login = &session,
          .Body = ToJson(PlayerInfo{user.PlayerName, user.PlayerAvatar})},
         onError, Reads<User>([onUpdated](User updated) { onUpdated(std::make_shared<User>(std::move(updated))); }));
}

void UserAPI::UpdateUserInfo(const User& user, const Session& session, UserReceived onUpdated,
                             RequestFailed onError) const {
    Send({.Method = "PUT", .Path = "/userinfo/{0}", .Ids = {user.Uid}, .Login = &session, .Body = ToJson(user)},
         onError, Reads<User>([onUpdated](User updated) { onUpdated(std::make_shared<User>(std::move(updated))); }));
}

void UserAPI::Ping(const Session& session, Callback<> onPong, RequestFailed onError) const {
    Send({.Path = "/ping", .Login = &session}, onError, NeedsNoBody(onPong));
}

}
