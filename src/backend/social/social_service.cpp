#include "backend/social/social_service.h"

#include "backend/social/desktop_play_games.h"
#include "common/enum_util.h"

namespace tidewake {

std::string SocialPlatformExtension::GetTitleId(SocialPlatform platform) {
    return "txt_social" + std::string(EnumUtil::Name(platform));
}

void SocialService::OnCreate() {
    SetPlatform(std::make_unique<GooglePlayGamesPlatform>(std::make_unique<DesktopPlayGames>(*this)));
}

void SocialService::OnStart() {
    for (SocialPlatform platform : PlatformSupported())
        AutoLogin(platform, [this, platform](const std::string& userId) { OnLogin(platform, userId, {}, {}); });
}

void SocialService::SetPlatform(std::unique_ptr<ISocialPlatform> platform) {
    SocialPlatform name = platform->Platform();
    _socialPlatforms[name] = std::move(platform);
}

std::vector<SocialPlatform> SocialService::PlatformSupported() const {
    std::vector<SocialPlatform> platforms;
    for (auto& [name, platform] : _socialPlatforms) platforms.push_back(name);
    return platforms;
}

ISocialPlatform* SocialService::GetPlatform(SocialPlatform platform) const {
    auto found = _socialPlatforms.find(platform);
    return found == _socialPlatforms.end() ? nullptr : found->second.get();
}

bool SocialService::IsLoggedIn(SocialPlatform platform) const {
    ISocialPlatform* known = GetPlatform(platform);
    return known && known->IsLoggedIn();
}

void SocialService::AutoLogin(SocialPlatform platform, std::function<void(const std::string&)> onSuccess) {
    if (ISocialPlatform* known = GetPlatform(platform)) known->SilentLogin(std::move(onSuccess));
}

void SocialService::Login(SocialPlatform platform, LoggedIn onSuccess, Callback<> onFailure) {
    if (ISocialPlatform* known = GetPlatform(platform))
        known->Login([=, this](const std::string& userId) { OnLogin(platform, userId, onSuccess, onFailure); },
                     onFailure);
}

void SocialService::OnLogin(SocialPlatform platform, const std::string& userId, LoggedIn onSuccess,
                            Callback<> onGetAccessTokenFailure) {
    _events.SocialPlatformLoggedInEvent.Raise(platform, userId);
    GetPlatform(platform)->GetAccessToken([=](const std::string& token) { onSuccess(userId, token); },
                                          onGetAccessTokenFailure);
}

void SocialService::Logout(SocialPlatform platform) {
    if (ISocialPlatform* known = GetPlatform(platform))
        known->Logout([this, platform] { _events.SocialPlatformLoggedOutEvent.Raise(platform); });
}

}
