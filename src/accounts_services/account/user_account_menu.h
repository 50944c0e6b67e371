// The account menu: shows the player's name, level and friend code. Here the player can change the name, link more ways
// to sign in, and log out.
#pragma once

#include "backend/cloud/cloud_auth_service.h"
#include "engine/callback.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetUserNameInput;

class UserAccountMenuView : public OrvelView {
public:
    static UserAccountMenuView& Create(GameMenuContext& context);
    // Warns guests that they can lose their account. Hides the warning once the account is linked to a sign-in.
    void UpdateLinkDetailsLabel();

protected:
    void OnUpdate() override { UpdateLinkDetailsLabel(); } // a request to link the account can succeed at any moment

private:
    OrvelWidget& CreateDetails();
    void OnEditNameButtonClicked();
    void OnLogOutButtonClicked();

    GameMenuContext* _context = nullptr;
    OrvelLabel *_playerNameLabel = nullptr, *_guestWarningLabel = nullptr;
};

class EditNicknamePopup : public OrvelView {
public:
    static EditNicknamePopup& Create(GameMenuContext& context);
    Event<const std::string&> NameChangedEvent; // passes a valid name; the listener has to close the popup

private:
    void OnChangeNameButtonClicked();

    WidgetUserNameInput* _playerInput = nullptr;
};

// Lets the player add more ways to sign in to the same account.
class UserAccountLinkPopup : public OrvelView {
public:
    static UserAccountLinkPopup& Create(GameMenuContext& context);

protected:
    // Updates the buttons in every frame, because a link request can end at any moment. An earlier popup may have sent
    // the request.
    void OnUpdate() override;

private:
    OrvelButton& CreateLinkButton(const AuthProvider& provider);
    void UpdateLinkButtons();
    void OnLinkButtonClicked(const AuthProvider& provider);
    void OnEmailAccountButtonClicked();
    void GetCurrentUserCredential(std::function<void(CloudCredential)> onCredentialRetrieved);
    Callback<AuthError> ErrorPopupHandler();

    GameMenuContext* _context = nullptr;
    std::vector<std::pair<const AuthProvider*, OrvelButton*>> _linkButtons;
    bool _isLinking = false; // true if the buttons are disabled because a link request is pending
};

}
