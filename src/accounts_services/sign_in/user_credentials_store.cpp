#include "accounts_services/sign_in/user_credentials_store.h"

#include "app/boot/dev_context.h"
#include "engine/device/secure_storage.h"
#include "engine/json.h"

namespace tidewake {

namespace {

UserCredentials Read(const std::string& key) {
    UserCredentials credentials;
    std::string stored = SecureStorage::Get(key);
    if (!stored.empty()) FromJson(stored, credentials);
    return credentials;
}

// A development run stores its login under its own key. But if there is no login under that key yet, and a normal run
// has stored one, the development run shares the login of the normal runs.
std::string Key(const ClientSetupInfo& client) {
    std::string key = "UserCredentials-" + client.IronquayHost + "-" + std::to_string(client.ClientIndex);
    bool isOwn = DevContext::IsDev() && (Read("Dev" + key).User || !Read(key).Session);
    return isOwn ? "Dev" + key : key;
}

}

UserCredentials UserCredentialsStore::Load(const ClientSetupInfo& client) { return Read(Key(client)); }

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
