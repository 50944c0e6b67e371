// Signing in by e-mail. New players enter only their address. If there is already an account with that address, the
// player is asked for its password, and can request an e-mail with a link to choose a new one.
#pragma once

#include "engine/callback.h"
#include "hud/menu/menu_context.h"

namespace tidewake {

enum class AuthError : int32_t;
class OrvelButton;
class WidgetEmailCredential;

class RegistrationAskEmailMenuView : public OrvelView {
public:
    static RegistrationAskEmailMenuView& Create(MenuContext& context);
    WidgetEmailCredential* CredentialWidget = nullptr;
};

class RegistrationAskPasswordMenuView : public OrvelView {
public:
    static RegistrationAskPasswordMenuView& Create(MenuContext& context);
    WidgetEmailCredential* CredentialWidget = nullptr;
    OrvelButton* ForgotPasswordButton = nullptr;
};

class RegistrationEmailMenuController : public Component {
public:
    using SignedIn = Callback<const std::string&, const std::string&>; // identity token, user name

    RegistrationEmailMenuController& Setup(MenuContext& context, SignedIn onCloudUserSignedIn,
                                           Callback<> onCloudUserSignInFailed);
    void ShowEmailCreationAccountMenu();

private:
    void OnEmailRegisterButtonClicked();
    void OnEmailAccountCreationFailed(AuthError error);
    void SignInToCreatedAccount();
    void AskPassword();
    void OnEmailLoginButtonClicked();
    void OnSignedIn(const std::string& token, const std::string& userName);
    void OnPasswordForgotButtonClicked();
    std::string MessageOf(AuthError error) const;
    void Close(Weak<OrvelView>& view);

    MenuContext* _context = nullptr;
    SignedIn _onCloudUserSignedIn;
    Callback<> _onCloudUserSignInFailed;
    Weak<OrvelView> _askEmailView, _askPasswordView, _resetView;
    Weak<WidgetEmailCredential> _emailWidget, _passwordWidget;
    std::string _email;      // the address that was last submitted
    std::string _password;   // the generated password of a new account, which the player never sees
    bool _mayExist = false;  // true if a failed request may have created the account after all
    bool _isWaiting = false; // true while a request is pending; further taps are ignored
};

}
