// The ways to sign in, one row each. The sign-in menus and the server both use this table.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// The device's game platforms. Each one that is supported has an ISocialPlatform in SocialService.
enum class SocialPlatform : int32_t { GameCenter, PlayGames };

struct AuthProvider {
    static constexpr const char *PASSWORD = "password", *PLAY_GAMES = "playgames", *APPLE = "apple",
                                *GAME_CENTER = "gamecenter";

    const char* Id; // as in CloudAccount::ProviderIds
    std::optional<SocialPlatform> Platform;
    // Icon and texts of its buttons. Without them, the menus don't offer this provider, and the server refuses it.
    const char *Icon = nullptr, *LoginLabel = nullptr, *LinkLabel = nullptr;

    constexpr bool IsOffered() const { return Icon; }
    constexpr bool IsEmail() const { return std::string_view(Id) == PASSWORD; }
    static const AuthProvider* Find(std::string_view id);
};

// The menus show the providers' buttons in this order.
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
