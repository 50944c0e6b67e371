// The service that signs players in. It remembers the signed-in account across restarts. The login at the backend only
// needs an identity token from it.
#pragma once

#include "backend/social/auth_provider.h"

namespace tidewake {

// The names are sent as texts and are part of text keys, so don't change them.
enum class AuthError : int32_t {
    None = 0, // no failure
    Failure = 1,
    WrongPassword = 2,
    UserNotFound = 3,
    InvalidCredential = 4,
    InvalidEmail = 5,
    EmailAlreadyInUse = 6,
    CredentialAlreadyInUse = 7, // another account uses this credential
    ProviderAlreadyLinked = 8,  // the account already has another sign-in of this kind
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

// Proves the player's identity for one way to sign in. It contains secrets, so pass it only to the CloudAuthService.
struct CloudCredential {
    std::string Provider; // an AuthProvider's id; empty if there is no credential
    std::string Email, Password;
    std::string AuthCode;                // from a game platform
    std::string IdentityToken, RawNonce; // from Apple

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

// Callbacks run on the main thread, after the function that got them has returned. A null failure means success.
class CloudAuthService {
public:
    using Done = std::function<void(const CloudFailure*)>;

    virtual ~CloudAuthService() = default;
    virtual const CloudAccount* CurrentUser() const = 0; // null if nobody is signed in
    virtual void SignInAnonymously(Done done) = 0;
    virtual void CreateUserWithEmail(const std::string& email, const std::string& password, Done done) = 0;
    virtual void SignIn(const CloudCredential& credential, Done done) = 0;
    virtual void Link(const CloudCredential& credential, Done done) = 0;
    virtual void Reauthenticate(const CloudCredential& credential, Done done) = 0;
    // Gets a new identity token for the current account.
    virtual void FetchToken(std::function<void(const CloudFailure*, const std::string& token)> done) = 0;
    virtual void SendPasswordReset(const std::string& email, Done done) = 0;
    virtual void GetGameCenterCredential(std::function<void(const CloudFailure*, const CloudCredential&)> done) = 0;
    virtual void SignOut() = 0;
};

}
