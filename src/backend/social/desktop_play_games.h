// An account for devices without a game platform: a secret that this device draws once. Its owner can be told by it,
// and nobody else can pretend to be. With the environment variable TIDEWAKE_PLAY_GAMES=off every log-in is refused.
#pragma once

#include "backend/social/google_play_games_platform.h"
#include "engine/component.h"

namespace tidewake {

class DesktopPlayGames : public IPlayGamesClient {
public:
    explicit DesktopPlayGames(Component& owner) : _owner(owner) {} // answers end with it

    void Authenticate(std::function<void(bool)> done) override;
    bool IsAuthenticated() const override { return !_secret.empty(); }
    std::string UserId() const override;
    std::string ServerAuthCode() const override { return _secret; }
    void GetAnotherServerAuthCode(std::function<void(const std::string&)> done) override;
    void SignOut() override { _secret.clear(); }

private:
    Component& _owner;
    std::string _secret; // while signed in
};

}
