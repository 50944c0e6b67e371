// The service that knows who the player is. It keeps the signed-in account itself, across restarts; the backend login
// only gets an identity token from it.
#pragma once

#include "backend/social/auth_provider.h"

namespace tidewake {

// Their names are the ends of text keys, and travel as texts.
enum class AuthError : int32_t {
    None = 0, // a failure that says nothing more
    Failure = 1,
    WrongPassword = 2,
    UserNotFound = 3,
    InvalidCredential = 4,
    InvalidEmail = 5,
    EmailAlreadyInUse = 6,
    CredentialAlreadyInUse = 7, // by another account
    ProviderAlreadyLinked = 8,  // this account has such a sign-in already
    WeakPassword = 9,
    TooManyRequests = 10,
    InvalidUserToken = 17,
    NetworkRequestFailed = 19,
    NoSignedInUser = 24,
    Cancelled = 58,
};

struct CloudAccount {
    bool IsAnonymous = false;
    std::vector<std::string> ProviderIds;
    std::string DisplayName;

    void Fields(auto& field) {
        field("IsAnonymous", IsAnonymous);
        field("ProviderIds", ProviderIds);
        field("DisplayName", DisplayName);
    }
};

// Proves one way to sign in. Full of secrets: it goes to the service and nowhere else.
struct CloudCredential {
    std::string Provider; // an AuthProvider's id; empty: no credential at all
    std::string Email, Password;
    std::string AuthCode;                // of a platform
    std::string IdentityToken, RawNonce; // of Apple

    static CloudCredential OfEmail(std::string email, std::string password) {
        return {AuthProvider::PASSWORD, std::move(email), std::move(password)};
    }
    static CloudCredential OfPlatform(const char* provider, std::string authCode);
    static CloudCredential OfApple(std::string identityToken, std::string rawNonce, std::string authCode);
    explicit operator bool() const { return !Provider.empty(); }

    void Fields(auto& field) {
        field("Provider", Provider);
        field("Email", Email);
        field("Password", Password);
        field("AuthCode", AuthCode);
        field("IdentityToken", IdentityToken);
        field("RawNonce", RawNonce);
    }
};

struct CloudFailure {
    AuthError Code = AuthError::None;
    std::string Text; // for the log
};

// Answers come on the main thread, never inside the call that asked. Without a failure it worked.
class CloudAuthService {
public:
    using Done = std::function<void(const CloudFailure*)>;

    virtual ~CloudAuthService() = default;
    virtual const CloudAccount* CurrentUser() const = 0; // none: nobody is signed in
    virtual void SignInAnonymously(Done done) = 0;
    virtual void CreateUserWithEmail(const std::string& email, const std::string& password, Done done) = 0;
    virtual void SignIn(const CloudCredential& credential, Done done) = 0;
    virtual void Link(const CloudCredential& credential, Done done) = 0;
    virtual void Reauthenticate(const CloudCredential& credential, Done done) = 0;
    virtual void FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done) = 0; // a fresh one
    virtual void SendPasswordReset(const std::string& email, Done done) = 0;
    virtual void GetGameCenterCredential(std::function<void(const CloudFailure*, const CloudCredential&)> done) = 0;
    virtual void SignOut() = 0;
};

}
