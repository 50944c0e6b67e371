// The game's access to the service that signs players in. Each failure is logged, and then passed to onFailure.
#pragma once

#include "backend/cloud/cloud_auth_service.h"
#include "common/localization.h"
#include "engine/callback.h"

namespace tidewake {

class CloudAuthHelper {
public:
    using SignedIn = Callback<const std::string&, const std::string&>; // identity token, display name (may be empty)
    using Failed = Callback<AuthError>;
    using CredentialReceived = Callback<const CloudCredential&>;

    static void SetService(CloudAuthService* service) { _service = service; } // the process has only one service
    static void UnsetService(CloudAuthService* service) {
        if (_service == service) _service = nullptr;
    }

    static void SignInAnonymously(SignedIn onSuccess, Failed onFailure);
    static void CreateUserWithEmail(const std::string& email, const std::string& password, SignedIn onSuccess,
                                    Failed onFailure);
    static void SignInWithEmail(const std::string& email, const std::string& password, SignedIn onSuccess,
                                Failed onFailure);
    static void SignInWithPlayGames(const std::string& accessToken, SignedIn onSuccess, Failed onFailure);
    static void SignInWithApple(const std::string& appleIdToken, const std::string& rawNonce,
                                const std::string& authCode, SignedIn onSuccess, Failed onFailure);
    static void SignInWithGameCenter(SignedIn onSuccess, Failed onFailure);
    static void SignInWithCredential(const CloudCredential& credential, SignedIn onSuccess, Failed onFailure);
    static void GetGameCenterCredential(CredentialReceived onSuccess, Failed onFailure);

    // Adds another way to sign in to the current account. If currentCredential is set, it is checked first, to make
    // sure that the player owns the account.
    static void LinkWithEmail(const CloudCredential& currentCredential, const std::string& email,
                              const std::string& password, Callback<> onSuccess, Failed onFailure);
    static void LinkWithPlayGames(const CloudCredential& currentCredential, const std::string& accessToken,
                                  Callback<> onSuccess, Failed onFailure);
    static void LinkWithApple(const CloudCredential& currentCredential, const std::string& appleIdToken,
                              const std::string& rawNonce, const std::string& authCode, Callback<> onSuccess,
                              Failed onFailure);
    static void LinkWithGameCenter(const CloudCredential& currentCredential, Callback<> onSuccess, Failed onFailure);
    static void ReauthenticateAndLinkWithCredential(const CloudCredential& currentCredential,
                                                    const CloudCredential& linkCredential, Callback<> onSuccess,
                                                    Failed onFailure);
    static void LinkWithCredential(const CloudCredential& linkCredential, Callback<> onSuccess, Failed onFailure);
    static bool IsLinking() { return !_link.expired(); } // true while a link request is pending
    static void Reauthenticate(const CloudCredential& credential, Callback<> onReauthenticated, Failed onFailure);

    static void RetrieveAuthToken(SignedIn onSuccess, Failed onFailure); // gets a new token for the current account
    static void ResetPassword(const std::string& email, Callback<> onSuccess, Failed onFailure);

    static bool IsSignedIn() { return CurrentUser(); }
    static void SignOut();
    static bool IsCurrentUserAnonymous(); // also true if nobody is signed in
    static bool IsCurrentAccountLinkedToEmail();
    static std::vector<std::string> GetProviderIds(); // the current account's ways to sign in, except e-mail

    static std::string GetErrorMessage(const LocalizationManager& localizationManager,
                                       AuthError authError); // returns a text key
    static AuthError GetErrorCode(const CloudFailure* failure) { return failure ? failure->Code : AuthError::None; }

private:
    static const CloudAccount* CurrentUser() { return _service ? _service->CurrentUser() : nullptr; }
    static bool Report(const CloudFailure* failure, const char* operation, const Failed& onFailure);
    static void ReauthenticateWith(const CloudCredential& credential, std::function<void()> next,
                                   const Failed& onFailure);
    static CloudAuthService::Done Then(const char* operation, Failed onFailure, std::function<void()> next);

    static inline CloudAuthService* _service = nullptr;
    static inline std::weak_ptr<void> _link; // expires when the latest request to link a sign-in provider ends
};

}
