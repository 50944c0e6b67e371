#include "backend/social/google_play_games_platform.h"

#include "engine/log.h"

namespace tidewake {

void GooglePlayGamesPlatform::SilentLogin(TextReceived onSuccess) {
    Login(std::move(onSuccess), [] {});
}

void GooglePlayGamesPlatform::Login(TextReceived onSuccess, std::function<void()> onFailure) {
    if (_client->IsAuthenticated()) return onSuccess(UserId());
    _client->Authenticate([=, this](bool done) {
        if (done) return onSuccess(UserId());
        LogWarning("Google Play Games login failed");
        onFailure();
    });
}

void GooglePlayGamesPlatform::Logout(std::function<void()> onSuccess) {
    _firstTokenFetched = false;
    _client->SignOut();
    onSuccess();
}

void GooglePlayGamesPlatform::GetAccessToken(TextReceived continuation, std::function<void()> onFailure) {
    if (_firstTokenFetched) return _client->GetAnotherServerAuthCode(continuation);
    auto passOn = [=, this](const std::string& code) {
        continuation(code);
        _firstTokenFetched = true;
    };
    if (std::string code = _client->ServerAuthCode(); !code.empty()) return passOn(code);
    if (_client->IsAuthenticated()) Logout([] {}); // only a new log-in brings a new code
    Login([=, this](const std::string&) { passOn(_client->ServerAuthCode()); }, onFailure);
}

}
