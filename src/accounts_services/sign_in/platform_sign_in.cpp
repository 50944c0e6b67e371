#include "accounts_services/sign_in/platform_sign_in.h"

#include "app/shell/system_context.h"
#include "backend/social/apple_authentication.h"
#include "backend/social/social_service.h"
#include "hud/widgets/popups.h"

namespace tidewake {

void PlatformSignIn::Ask(Component& asker, SystemContext& system, OrvelCanvas& canvas, const AuthProvider& provider,
                         std::function<void(const CloudCredential&)> onSignedIn) {
    auto tell = [&canvas] {
        AlertPopup::Show(canvas, "txt_registrationErrorTitle", "txt_registrationErrorGeneric",
                         "txt_registrationErrorButtonOk");
    };
    if (!provider.Platform) {
        AppleAuthentication& apple = system.AppleAuthentication();
        if (!apple.IsSupported()) return tell();
        auto signedIn = [onSignedIn](const std::string& token, const std::string& nonce, const std::string& code) {
            onSignedIn(CloudCredential::OfApple(token, nonce, code));
        };
        return apple.SignInWithApple({asker, signedIn}, {asker, tell});
    }
    if (!system.SocialService().GetPlatform(*provider.Platform)) return tell();
    auto signedIn = [&provider, onSignedIn](const std::string&, const std::string& accessToken) {
        onSignedIn(CloudCredential::OfPlatform(provider.Id, accessToken));
    };
    // Play Games needs no message: players who close its account chooser know why they are not signed in.
    bool isSilent = provider.Platform == SocialPlatform::PlayGames;
    system.SocialService().Login(*provider.Platform, {asker, signedIn},
                                 isSilent ? Callback<>() : Callback<>(asker, tell));
}

}
