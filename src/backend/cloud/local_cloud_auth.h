// Signs players in at the game's own server, in place of a cloud service.
//
// This uses the server's module "auth". Every call is a POST with a JSON object. "Basic" stands for the authorization
// with the Session that a sign-in returned, as in the rest of the backend.
//
//   path             authorization  body                       reply with status 200
//   /guest           none           {}                         SignedIn: a new anonymous account
//   /create          none           CloudCredential            SignedIn: a new account with e-mail and password
//   /signin          none           CloudCredential            SignedIn: the account with this credential; if there is
//                                                              none, a platform's credential creates a new account
//   /link            Basic          CloudCredential            SignedIn: the same account, with one more provider
//   /reauthenticate  Basic          CloudCredential            {}: the credential belongs to this account
//   /token           Basic          {}                         {"Token", "Account"}: a signed, short-lived token for
//                                                              "/user/login", and the current state of the account
//   /signout         Basic          {}                         {}: the Session is no longer valid
//   /reset           none           {"Email"}                  {}: a mail with a link for setting a new password is
//                                                              on its way
//
// A platform's AuthCode is a long random secret that only the player's device knows. The player's id on the platform is
// the first 16 hexadecimal digits of the secret's SHA-256 hash. The server stores this hash instead of the secret, and
// recognises the account by it.
//
// A refused call gets status 400 and {"Error": NAME}, a name of AuthError: WrongPassword, UserNotFound,
// InvalidCredential, InvalidEmail, EmailAlreadyInUse, CredentialAlreadyInUse, ProviderAlreadyLinked, WeakPassword,
// TooManyRequests, or InvalidUserToken if the Session is not (or no longer) valid.
#pragma once

#include "backend/backend_api.h"
#include "backend/cloud/cloud_auth_service.h"

namespace tidewake {

class LocalCloudAuth : public Component, public CloudAuthService {
public:
    // Restores the account that was last signed in at this server, and registers this object as the service for the
    // whole process. Development runs and tests pass a name, so that their accounts are stored separately.
    LocalCloudAuth& Setup(const std::string& serverAddress, const std::string& name = "");

    const CloudAccount* CurrentUser() const override {
        return _signedIn.Session.Uid.empty() ? nullptr : &_signedIn.Account;
    }
    void SignInAnonymously(Done done) override;
    void CreateUserWithEmail(const std::string& email, const std::string& password, Done done) override;
    void SignIn(const CloudCredential& credential, Done done) override;
    void Link(const CloudCredential& credential, Done done) override;
    void Reauthenticate(const CloudCredential& credential, Done done) override;
    void FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done) override {
        FetchToken(std::move(done), _signedIn.Former.size());
    }
    void SendPasswordReset(const std::string& email, Done done) override;
    void GetGameCenterCredential(
        std::function<void(const CloudFailure*, const CloudCredential&)> done) override; // always fails
    void SignOut() override;

    // The JSON objects that are exchanged with the server, besides CloudCredential.
    struct SignedIn {
        struct Session Session;
        CloudAccount Account;

        void Fields(auto& field) {
            field("Session", Session);
            field("Account", Account);
        }
    };
    struct IdentityToken {
        std::string Token;
        std::optional<CloudAccount> Account;

        void Fields(auto& field) {
            field("Token", Token);
            field("Account", Account);
        }
    };
    struct Refusal {
        std::string Error;
        void Fields(auto& field) { field("Error", Error); }
    };
    struct ResetRequest {
        std::string Email;
        void Fields(auto& field) { field("Email", Email); }
    };

protected:
    void OnDestroy() override;

private:
    class API : public BackendAPI {
    public:
        using BackendAPI::BackendAPI;
        using BackendAPI::Read;
        using BackendAPI::Send;
        std::string_view GetModuleName() const override { return "auth"; }
    };
    struct Kept : SignedIn {
        std::vector<SignedIn> Former; // earlier accounts that the server has lost, but may get back from a backup
        bool IsUnknown = false;       // true once the server has said that it doesn't know this account

        void Fields(auto& field) {
            SignedIn::Fields(field);
            field("Former", Former);
        }
    };
    // Sends a request. If it fails, the second argument of done is null.
    void Ask(const char* path, std::string body, const Session* login,
             std::function<void(const CloudFailure*, const BackendRequest*)> done);
    void AskToSignIn(const char* path, std::string body, const Session* login, Done done);
    void FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done, size_t others);
    void Keep(); // saves the accounts on this device

    std::string _name; // the key under which the accounts are saved
    std::optional<API> _api;
    Kept _signedIn;
    int _signIns = 0; // number of the latest sign-in request; replies to earlier ones are ignored
};

}
