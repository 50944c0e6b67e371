#include "backend/cloud/cloud_auth_helper.h"

#include "common/enum_util.h"

namespace tidewake {

CloudCredential CloudCredential::OfPlatform(const char* provider, std::string authCode) {
    if (authCode.empty()) return {};
    return {.Provider = provider, .AuthCode = std::move(authCode)};
}

CloudCredential CloudCredential::OfApple(std::string identityToken, std::string rawNonce, std::string authCode) {
    if (identityToken.empty()) return {};
    return {.Provider = AuthProvider::APPLE,
            .AuthCode = std::move(authCode),
            .IdentityToken = std::move(identityToken),
            .RawNonce = std::move(rawNonce)};
}

bool CloudAuthHelper::Report(const CloudFailure* failure, const char* operation, const Failed& onFailure) {
    if (!failure) return false;
    if (failure->Code == AuthError::Cancelled)
        LogWarning(std::string(operation) + " was canceled.");
    else
        LogWarning(std::string(operation) + " encountered an error: " + failure->Text);
    onFailure(GetErrorCode(failure));
    return true;
}

CloudAuthService::Done CloudAuthHelper::Then(const char* operation, Failed onFailure, std::function<void()> next) {
    return [=](const CloudFailure* failure) {
        if (!Report(failure, operation, onFailure)) next();
    };
}

void CloudAuthHelper::SignInAnonymously(SignedIn onSuccess, Failed onFailure) {
    _service->SignInAnonymously(Then("SignInAnonymously", onFailure, [=] { RetrieveAuthToken(onSuccess, onFailure); }));
}

void CloudAuthHelper::CreateUserWithEmail(const std::string& email, const std::string& password, SignedIn onSuccess,
                                          Failed onFailure) {
    _service->CreateUserWithEmail(
        email, password, Then("CreateUserWithEmail", onFailure, [=] { RetrieveAuthToken(onSuccess, onFailure); }));
}

void CloudAuthHelper::SignInWithEmail(const std::string& email, const std::string& password, SignedIn onSuccess,
                                      Failed onFailure) {
    SignInWithCredential(CloudCredential::OfEmail(email, password), onSuccess, onFailure);
}

void CloudAuthHelper::SignInWithPlayGames(const std::string& accessToken, SignedIn onSuccess, Failed onFailure) {
    SignInWithCredential(CloudCredential::OfPlatform(AuthProvider::PLAY_GAMES, accessToken), onSuccess, onFailure);
}

void CloudAuthHelper::SignInWithApple(const std::string& appleIdToken, const std::string& rawNonce,
                                      const std::string& authCode, SignedIn onSuccess, Failed onFailure) {
    SignInWithCredential(CloudCredential::OfApple(appleIdToken, rawNonce, authCode), onSuccess, onFailure);
}

void CloudAuthHelper::SignInWithCredential(const CloudCredential& credential, SignedIn onSuccess, Failed onFailure) {
    if (!credential) {
        LogWarning("SignInWithCredential() failed because credential are null");
        return onFailure(AuthError::InvalidCredential);
    }
    _service->SignIn(credential,
                     Then("SignInWithCredential", onFailure, [=] { RetrieveAuthToken(onSuccess, onFailure); }));
}

void CloudAuthHelper::SignInWithGameCenter(SignedIn onSuccess, Failed onFailure) {
    _service->GetGameCenterCredential([=](const CloudFailure* failure, const CloudCredential& credential) {
        if (!Report(failure, "GetGameCenterCredential", onFailure))
            SignInWithCredential(credential, onSuccess, onFailure);
    });
}

void CloudAuthHelper::GetGameCenterCredential(CredentialReceived onSuccess, Failed onFailure) {
    _service->GetGameCenterCredential([=](const CloudFailure* failure, const CloudCredential& credential) {
        if (!Report(failure, "GetGameCenterCredential", onFailure)) onSuccess(credential);
    });
}

void CloudAuthHelper::LinkWithEmail(const CloudCredential& currentCredential, const std::string& email,
                                    const std::string& password, Callback<> onSuccess, Failed onFailure) {
    ReauthenticateAndLinkWithCredential(currentCredential, CloudCredential::OfEmail(email, password), onSuccess,
                                        onFailure);
}

void CloudAuthHelper::LinkWithPlayGames(const CloudCredential& currentCredential, const std::string& accessToken,
                                        Callback<> onSuccess, Failed onFailure) {
    ReauthenticateAndLinkWithCredential(
        currentCredential, CloudCredential::OfPlatform(AuthProvider::PLAY_GAMES, accessToken), onSuccess, onFailure);
}

void CloudAuthHelper::LinkWithApple(const CloudCredential& currentCredential, const std::string& appleIdToken,
                                    const std::string& rawNonce, const std::string& authCode, Callback<> onSuccess,
                                    Failed onFailure) {
    ReauthenticateAndLinkWithCredential(currentCredential, CloudCredential::OfApple(appleIdToken, rawNonce, authCode),
                                        onSuccess, onFailure);
}

void CloudAuthHelper::LinkWithGameCenter(const CloudCredential& currentCredential, Callback<> onSuccess,
                                         Failed onFailure) {
    _service->GetGameCenterCredential([=](const CloudFailure* failure, const CloudCredential& credential) {
        if (!Report(failure, "GetGameCenterCredential", onFailure))
            ReauthenticateAndLinkWithCredential(currentCredential, credential, onSuccess, onFailure);
    });
}

void CloudAuthHelper::ReauthenticateAndLinkWithCredential(const CloudCredential& currentCredential,
                                                          const CloudCredential& linkCredential, Callback<> onSuccess,
                                                          Failed onFailure) {
    if (!currentCredential) return LinkWithCredential(linkCredential, onSuccess, onFailure);
    ReauthenticateWith(currentCredential, [=] { LinkWithCredential(linkCredential, onSuccess, onFailure); }, onFailure);
}

void CloudAuthHelper::LinkWithCredential(const CloudCredential& linkCredential, Callback<> onSuccess,
                                         Failed onFailure) {
    if (!CurrentUser()) {
        LogWarning("LinkWithCredential() failed because CurrentUser is null (Not signed in)");
        return onFailure(AuthError::NoSignedInUser);
    }
    if (!linkCredential) return onFailure(AuthError::InvalidCredential);
    // The callback below owns this object, so it is freed when the request ends, whatever the result. IsLinking()
    // checks whether it still exists.
    auto link = std::make_shared<bool>();
    _link = link;
    _service->Link(linkCredential, Then("LinkWithCredential", onFailure, [onSuccess, link] { onSuccess(); }));
}

void CloudAuthHelper::Reauthenticate(const CloudCredential& credential, Callback<> onReauthenticated,
                                     Failed onFailure) {
    ReauthenticateWith(credential, onReauthenticated, onFailure);
}

void CloudAuthHelper::ReauthenticateWith(const CloudCredential& credential, std::function<void()> next,
                                         const Failed& onFailure) {
    if (!CurrentUser()) {
        LogWarning("Reauthenticate() failed because CurrentUser is null (Not signed in)");
        return onFailure(AuthError::NoSignedInUser);
    }
    if (!credential) return onFailure(AuthError::InvalidCredential);
    _service->Reauthenticate(credential, Then("Reauthenticate", onFailure, std::move(next)));
}

void CloudAuthHelper::RetrieveAuthToken(SignedIn onSuccess, Failed onFailure) {
    if (!CurrentUser()) {
        LogWarning("RetrieveAuthToken() failed because CurrentUser is null (Not signed in)");
        return onFailure(AuthError::NoSignedInUser);
    }
    _service->FetchToken([=](const CloudFailure* failure, const std::string& token) {
        if (Report(failure, "RetrieveAuthToken", onFailure)) return;
        if (!CurrentUser())
            onFailure(AuthError::NoSignedInUser); // the player has signed out since the request
        else if (token.empty())
            onFailure(AuthError::InvalidUserToken);
        else
            onSuccess(token, std::string(CurrentUser()->DisplayName));
    });
}

void CloudAuthHelper::ResetPassword(const std::string& email, Callback<> onSuccess, Failed onFailure) {
    _service->SendPasswordReset(email, Then("ResetPassword", onFailure, onSuccess));
}

void CloudAuthHelper::SignOut() {
    if (_service) _service->SignOut();
}

bool CloudAuthHelper::IsCurrentUserAnonymous() { return !CurrentUser() || CurrentUser()->IsAnonymous; }

bool CloudAuthHelper::IsCurrentAccountLinkedToEmail() {
    if (!CurrentUser()) {
        LogWarning("IsCurrentAccountLinkedToEmail(), no user signed in.");
        return false;
    }
    auto& ids = CurrentUser()->ProviderIds;
    return std::find(ids.begin(), ids.end(), AuthProvider::PASSWORD) != ids.end();
}

std::vector<std::string> CloudAuthHelper::GetProviderIds() {
    std::vector<std::string> ids;
    if (!CurrentUser()) {
        LogWarning("GetProviderIds() returns an empty list because there's no user signed in");
        return ids;
    }
    for (const std::string& id : CurrentUser()->ProviderIds) {
        if (!AuthProvider::Find(id))
            LogWarning("ProviderId unknown: " + id);
        else if (id != AuthProvider::PASSWORD)
            ids.push_back(id);
    }
    return ids;
}

std::string CloudAuthHelper::GetErrorMessage(const LocalizationManager& localizationManager, AuthError authError) {
    std::string name(EnumUtil::Name(authError));
    std::string key = "txt_registrationError" + name;
    if (!name.empty() && localizationManager.HasString(key)) return key;
    if (authError == AuthError::NetworkRequestFailed || authError == AuthError::Failure)
        return "txt_errorCloudAuthConnectionDesc";
    LogWarning("Error message is missing for " + name);
    return "txt_registrationErrorGeneric";
}

}
