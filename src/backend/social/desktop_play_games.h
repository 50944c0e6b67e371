// Stands in for Play Games on devices without it. The player's account is a random secret, which is created once and
// stored on the device. It identifies the player, and nobody else can guess it. If the environment variable
// TIDEWAKE_PLAY_GAMES is "off", every log-in fails.
#pragma once

#include "backend/social/google_play_games_platform.h"
#include "engine/component.h"

namespace tidewake {

class DesktopPlayGames : public IPlayGamesClient {
public:
    explicit DesktopPlayGames(Component& owner) : _owner(owner) {} // no callbacks once the owner is destroyed

    void Authenticate(std::function<void(bool)> done) override;
    bool IsAuthenticated() const override { return !_secret.empty(); }
    std::string UserId() const override;
    std::string ServerAuthCode() const override { return _secret; }
    void GetAnotherServerAuthCode(std::function<void(const std::string&)> done) override;
    void SignOut() override { _secret.clear(); }

private:
    Component& _owner;
    std::string _secret; // empty while signed out
};

}
