#include "backend/social/desktop_play_games.h"

#include "common/hashing.h"
#include "engine/device/secure_storage.h"
#include "engine/setting.h"

namespace tidewake {

void DesktopPlayGames::Authenticate(std::function<void(bool)> done) {
    _owner.After(NextFrame(), [=, this] {
        const char* setting = std::getenv(Setting::PLAY_GAMES);
        if (setting && std::string_view(setting) == "off") return done(false);
        _secret = SecureStorage::Get("PlayGames");
        if (_secret.empty()) {
            _secret = Hashing::RandomText(40);
            SecureStorage::Set("PlayGames", _secret);
        }
        done(true);
    });
}

std::string DesktopPlayGames::UserId() const {
    return IsAuthenticated() ? Hashing::Sha256Hex(_secret).substr(0, 16) : "";
}

void DesktopPlayGames::GetAnotherServerAuthCode(std::function<void(const std::string&)> done) {
    _owner.After(NextFrame(), [=, this] { done(_secret); });
}

}
