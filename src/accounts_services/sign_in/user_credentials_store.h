// The last login of each local client at each backend. It holds a secret and is kept as one.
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
    static UserCredentials Load(const ClientSetupInfo& client); // empty when nothing readable is stored
    static void SetCredentials(const ClientSetupInfo& client, const User& user,
                               const Session* session); // without a session the stored one stays
    static void ForgetSession(const ClientSetupInfo& client);
    static std::shared_ptr<User> GetUser(const ClientSetupInfo& client); // none when nothing is stored
};

}
