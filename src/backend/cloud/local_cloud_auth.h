// Signs players in at the local server, in place of a cloud service.
//
// The server's module "auth". Every call is a POST with a JSON object; "Basic" is the authorization of the Session that
// a sign-in brought, as with the rest of the backend.
//
//   path             authorization  body                       answer 200
//   /guest           none           {}                         SignedIn: a new anonymous account
//   /create          none           CloudCredential            SignedIn: a new account with e-mail and password
//   /signin          none           CloudCredential            SignedIn: the account that it belongs to; a platform's
//                                                              credential that belongs to none makes a new account
//   /link            Basic          CloudCredential            SignedIn: the same account, with one more provider
//   /reauthenticate  Basic          CloudCredential            {}: it belongs to this very account
//   /token           Basic          {}                         {"Token", "Account"}: signed, of short life, for
//                                                              "/user/login"; and how the account stands
//   /signout         Basic          {}                         {}: that Session is no longer good
//   /reset           none           {"Email"}                  {}: a mail with a way to set a new password
//
// A platform's AuthCode is a long random text that only the player's device knows. Its SHA-256, in hexadecimal,
// begins with the 16 digits of the player's id there, so a server can tell the account without knowing the text
// beforehand.
//
// A refusal is 400 with {"Error": NAME}, a name of AuthError: WrongPassword, UserNotFound, InvalidCredential,
// InvalidEmail, EmailAlreadyInUse, CredentialAlreadyInUse, ProviderAlreadyLinked, WeakPassword, TooManyRequests, and
// InvalidUserToken when the Session is not (or no longer) good.
#pragma once

#include "backend/backend_api.h"
#include "backend/cloud/cloud_auth_service.h"

namespace tidewake {

class LocalCloudAuth : public Component, public CloudAuthService {
public:
    // Takes up the account that was signed in at this server before, and serves the whole process from now on. Visitors
    // and development runs have a name, and with it an account that is not the player's.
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
        std::function<void(const CloudFailure*, const CloudCredential&)> done) override; // never works here
    void SignOut() override;

    // What travels, beside CloudCredential.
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
        std::vector<SignedIn> Former; // who were unknown when somebody else began, and never signed out
        bool IsUnknown = false;       // the server has refused him since he signed in, or since the program began

        void Fields(auto& field) {
            SignedIn::Fields(field);
            field("Former", Former);
        }
    };
    // Asks the server; the answer is none after a failure.
    void Ask(const char* path, std::string body, const Session* login,
             std::function<void(const CloudFailure*, const BackendRequest*)> done);
    void AskToSignIn(const char* path, std::string body, const Session* login, Done done);
    void FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done, size_t others);
    void Keep(); // beyond the end of the program

    std::string _name; // under which the account is kept
    std::optional<API> _api;
    Kept _signedIn;
    int _signIns = 0; // asked for so far; only the latest counts
};

}
