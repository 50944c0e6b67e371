// A game service of the device's maker, with which the player can sign in.
#pragma once

#include "backend/social/auth_provider.h"

namespace tidewake {

struct SocialPlatformExtension {
    static std::string GetTitleId(SocialPlatform platform); // a text key
};

class ISocialPlatform {
public:
    using TextReceived = std::function<void(const std::string&)>;

    virtual ~ISocialPlatform() = default;
    virtual SocialPlatform Platform() const = 0;
    virtual std::string UserId() const = 0;
    virtual void SilentLogin(TextReceived onSuccess) = 0; // onSuccess gets the player's id on the platform
    virtual void Login(TextReceived onSuccess, std::function<void()> onFailure) = 0;
    virtual void Logout(std::function<void()> onSuccess) = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual void GetAccessToken(TextReceived continuation, std::function<void()> onFailure) = 0;
};

}
