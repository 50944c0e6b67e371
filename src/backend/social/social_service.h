// The game platforms that the player can sign in with. When the service starts, it logs in to each of them silently.
#pragma once

#include "backend/social/social_platform.h"
#include "engine/callback.h"
#include "engine/component.h"
#include "engine/event.h"

#include <map>

namespace tidewake {

struct SocialServiceEvents {
    Event<SocialPlatform, const std::string&> SocialPlatformLoggedInEvent; // the platform, the player's id there
    Event<SocialPlatform> SocialPlatformLoggedOutEvent;
};

class SocialService : public Component {
public:
    using LoggedIn = Callback<const std::string&, const std::string&>; // user id, access token

    SocialServiceEvents& Events() { return _events; }
    std::vector<SocialPlatform> PlatformSupported() const;
    bool IsLoggedIn(SocialPlatform platform) const;
    ISocialPlatform* GetPlatform(SocialPlatform platform) const; // null if it is not supported
    void SetPlatform(std::unique_ptr<ISocialPlatform> platform);

    void AutoLogin(SocialPlatform platform, std::function<void(const std::string&)> onSuccess);
    void Login(SocialPlatform platform, LoggedIn onSuccess,
               Callback<> onFailure); // neither is called for an unsupported platform
    void Logout(SocialPlatform platform);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnLogin(SocialPlatform platform, const std::string& userId, LoggedIn onSuccess,
                 Callback<> onGetAccessTokenFailure);

    SocialServiceEvents _events;
    std::map<SocialPlatform, std::unique_ptr<ISocialPlatform>> _socialPlatforms;
};

}
