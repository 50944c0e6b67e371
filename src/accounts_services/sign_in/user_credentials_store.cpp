#include "accounts_services/sign_in/user_credentials_store.h"

#include "engine/device/secure_storage.h"
#include "engine/json.h"

namespace tidewake {

namespace {

std::string Key(const ClientSetupInfo& client) {
    return "UserCredentials-" + client.IronquayHost + "-" + std::to_string(client.ClientIndex);
}

}

UserCredentials UserCredentialsStore::Load(const ClientSetupInfo& client) {
    UserCredentials credentials;
    std::string stored = SecureStorage::Get(Key(client));
    if (!stored.empty()) FromJson(stored, credentials);
    return credentials;
}

void UserCredentialsStore::SetCredentials(const ClientSetupInfo& client, const User& user, const Session* session) {
    UserCredentials credentials = Load(client);
    credentials.User = user;
    if (session) credentials.Session = *session;
    SecureStorage::Set(Key(client), ToJson(credentials));
}

void UserCredentialsStore::ForgetSession(const ClientSetupInfo& client) {
    UserCredentials credentials = Load(client);
    credentials.Session.reset();
    SecureStorage::Set(Key(client), ToJson(credentials));
}

std::shared_ptr<User> UserCredentialsStore::GetUser(const ClientSetupInfo& client) {
    UserCredentials credentials = Load(client);
    return credentials.User ? std::make_shared<User>(*credentials.User) : nullptr;
}

}
