// The ways to sign in, a row each: for the screens that offer them and for the server that takes them.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Game platforms of the device. Each that is supported has an ISocialPlatform in the SocialService.
enum class SocialPlatform : int32_t { GameCenter, PlayGames };

struct AuthProvider {
    static constexpr const char *PASSWORD = "password", *PLAY_GAMES = "playgames", *APPLE = "apple",
                                *GAME_CENTER = "gamecenter";

    const char* Id; // as accounts list it
    std::optional<SocialPlatform> Platform;
    // What its buttons show. One without them is known, but offered and taken nowhere.
    const char *Icon = nullptr, *LoginLabel = nullptr, *LinkLabel = nullptr;

    constexpr bool IsOffered() const { return Icon; }
    constexpr bool IsEmail() const { return std::string_view(Id) == PASSWORD; }
    static const AuthProvider* Find(std::string_view id);
};

// In the order of their buttons
inline constexpr AuthProvider AUTH_PROVIDERS[] = {
    {AuthProvider::PLAY_GAMES, SocialPlatform::PlayGames, "Icons/iconGooglePlayGamesPrefab",
     "txt_registrationLoginPlayGames", "txt_userAccountLinkPlayGames"},
    {AuthProvider::PASSWORD, {}, "Icons/iconMailPrefab", "txt_registrationLoginEmail", "txt_userAccountLinkEmail"},
    {AuthProvider::APPLE},
    {AuthProvider::GAME_CENTER, SocialPlatform::GameCenter},
};

inline const AuthProvider* AuthProvider::Find(std::string_view id) {
    auto found = std::ranges::find(AUTH_PROVIDERS, id, &AuthProvider::Id);
    return found == std::end(AUTH_PROVIDERS) ? nullptr : found;
}

}
