// The first screen for a new player, with all the ways to sign in.
#pragma once

#include "hud/menu/menu_context.h"
#include "ui/orvel_button.h"

namespace tidewake {

enum class AuthError : int32_t;
class RegistrationEmailMenuController;
struct AuthProvider;

class RegistrationMenuView : public OrvelView {
public:
    static RegistrationMenuView& Create(MenuContext& context);

    Event<const AuthProvider&> LoginButtonClickedEvent;
    OrvelButton* LoginGuestButton = nullptr;
    OrvelButton* DevButton = nullptr; // null except in development runs

private:
    void Setup(bool isDev);
};

class RegistrationMenuController : public Component {
public:
    using Registered = std::function<void(const std::string& identityToken, const std::string& userName)>;

    RegistrationMenuController& Setup(MenuContext& context, SystemContext& systemContext, Registered onRegistered);

private:
    void ShowRegistrationView();
    void OnLoginGuestButtonClicked();
    void OnLoginButtonClicked(const AuthProvider& provider);
    void OnCloudUserSignedIn(const std::string& identityToken, const std::string& userName);
    void OnCloudUserSignInFailed(AuthError error);
    void ShowBlockingScreen();
    void HideBlockingScreen();

    MenuContext* _context = nullptr;
    SystemContext* _systemContext = nullptr;
    Registered _onRegistered;
    Weak<RegistrationMenuView> _registrationView;
    RegistrationEmailMenuController* _registrationEmailController = nullptr;
    Weak<OrvelView> _blockingView;
};

}
