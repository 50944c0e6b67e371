// Who the player is here: name, level and code, the way to another name, to further ways to sign in, and out.
#pragma once

#include "backend/cloud/cloud_auth_service.h"
#include "engine/answer.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetUserNameInput;

class UserAccountMenuView : public OrvelView {
public:
    static UserAccountMenuView& Create(GameMenuContext& context);
    void UpdateLinkDetailsLabel(); // warns a guest, whose account ends with this device

protected:
    void OnUpdate() override { UpdateLinkDetailsLabel(); } // the answer to a link comes at any time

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
    Event<const std::string&> NameChangedEvent; // a good name; whoever hears it closes the popup

private:
    void OnChangeNameButtonClicked();

    WidgetUserNameInput* _playerInput = nullptr;
};

// Further ways to sign in to the same account
class UserAccountLinkPopup : public OrvelView {
public:
    static UserAccountLinkPopup& Create(GameMenuContext& context);

protected:
    void OnUpdate() override; // the answer comes at any time, perhaps to what an earlier popup asked

private:
    OrvelButton& CreateLinkButton(const AuthProvider& provider);
    void UpdateLinkButtons();
    void OnLinkButtonClicked(const AuthProvider& provider);
    void OnEmailAccountButtonClicked();
    void GetCurrentUserCredential(std::function<void(CloudCredential)> onCredentialRetrieved);
    Answer<AuthError> TellRefusal();

    GameMenuContext* _context = nullptr;
    std::vector<std::pair<const AuthProvider*, OrvelButton*>> _linkButtons;
    bool _isLinking = false; // as shown
};

}
