// The calls of the backend's module "user" for the player's own account: login, name and avatar, device data. SocialAPI
// has the module's other calls.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

using LoggedIn = Callback<const std::shared_ptr<User>&, const std::shared_ptr<const Session>&>;
using UserReceived = Callback<const std::shared_ptr<User>&>;

class UserAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "user"; }

    // If this version of the game is too old, onUpdateRequired gets the address of the store.
    void Login(const std::string& cloudAuthToken, const std::string& pushToken, const Session* previous,
               LoggedIn onLogin, Callback<const std::string&> onUpdateRequired, RequestFailed onError) const;
    void UpdatePlayerInfo(const User& user, const Session& session, UserReceived onUpdated,
                          RequestFailed onError) const;
    void UpdateUserInfo(const User& user, const Session& session, UserReceived onUpdated, RequestFailed onError) const;
    void Ping(const Session& session, Callback<> onPong, RequestFailed onError) const;

    struct LoginRequest {
        std::optional<struct Session> Session; // session of the previous login, if there was one
        class User User;
        std::string CloudAuthToken;

        void Fields(auto& field) {
            field("Session", Session);
            field("User", User);
            field("CloudAuthToken", CloudAuthToken);
        }
    };
    struct LoginResponse {
        struct Session Session;
        std::string Message;
        class User User;

        void Fields(auto& field) {
            field("Session", Session);
            field("Message", Message);
            field("User", User);
        }
    };
    struct PlayerInfo {
        std::string PlayerName, PlayerAvatar;

        void Fields(auto& field) {
            field("PlayerName", PlayerName);
            field("PlayerAvatar", PlayerAvatar);
        }
    };
};

}
