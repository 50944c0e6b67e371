// The player's Play Games account.
#pragma once

#include "backend/social/social_platform.h"

namespace tidewake {

// The device's interface to Play Games. Its callbacks run on the main thread.
class IPlayGamesClient {
public:
    virtual ~IPlayGamesClient() = default;
    virtual void Authenticate(std::function<void(bool)> done) = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual std::string UserId() const = 0;
    virtual std::string ServerAuthCode() const = 0; // from the last log-in; may be empty
    virtual void GetAnotherServerAuthCode(std::function<void(const std::string&)> done) = 0;
    virtual void SignOut() = 0;
};

class GooglePlayGamesPlatform : public ISocialPlatform {
public:
    explicit GooglePlayGamesPlatform(std::unique_ptr<IPlayGamesClient> client) : _client(std::move(client)) {}

    SocialPlatform Platform() const override { return SocialPlatform::PlayGames; }
    std::string UserId() const override { return _client->UserId(); }
    void SilentLogin(TextReceived onSuccess) override;
    void Login(TextReceived onSuccess, std::function<void()> onFailure) override;
    void Logout(std::function<void()> onSuccess) override;
    bool IsLoggedIn() const override { return _client->IsAuthenticated(); }
    // Passes on a code that works for one sign-in only. The first code comes with the log-in, and each later call
    // requests a new code.
    void GetAccessToken(TextReceived continuation, std::function<void()> onFailure) override;

private:
    std::unique_ptr<IPlayGamesClient> _client;
    bool _firstTokenFetched = false; // true if GetAccessToken has passed on a code since the last log-out
};

}
