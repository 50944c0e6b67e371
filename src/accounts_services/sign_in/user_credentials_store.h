// Stores logins in this device's secure storage, because they contain secrets: for each backend, the last login of each
// local client.
#pragma once

#include "app/boot/client_setup_info.h"
#include "backend/session.h"
#include "backend/user.h"

namespace tidewake {

struct UserCredentials {
    std::optional<class User> User;
    std::optional<struct Session> Session;

    void Fields(auto& field) {
        field("User", User);
        field("Session", Session);
    }
};

struct UserCredentialsStore {
    static UserCredentials Load(const ClientSetupInfo& client); // empty if nothing readable is stored
    static void SetCredentials(const ClientSetupInfo& client, const User& user,
                               const Session* session); // null keeps the stored session
    static void ForgetSession(const ClientSetupInfo& client);
    static std::shared_ptr<User> GetUser(const ClientSetupInfo& client); // null if nothing is stored
};

}
