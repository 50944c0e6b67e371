// Lets the player choose the name that others see.
#pragma once

#include "hud/menu/menu_context.h"
#include "ui/orvel_button.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

class PlayerNameDatabase;

// A text field for the player's name, with a button for a random name and a line for error messages.
class WidgetUserNameInput : public OrvelWidget {
public:
    // If name is empty, suggests a random one.
    static WidgetUserNameInput& Create(const std::string& name, std::string status,
                                       const PlayerNameDatabase& playerNameDB);

    // Passes on the name, without the spaces around it, if it has 1 to 15 characters. Otherwise shows what is wrong.
    void ValidateName(const std::function<void(const std::string&)>& onValidationSuccess);
    OrvelTextField& PlayerName() const { return *_playerName; }

private:
    void SetStatus(std::string key, bool isError, std::vector<TextArg> args = {});

    OrvelTextField* _playerName = nullptr;
    OrvelLabel* _statusLabel = nullptr;
};

class RegistrationChoosePlayerNameMenuView : public OrvelView {
public:
    static RegistrationChoosePlayerNameMenuView& Create(MenuContext& context, const PlayerNameDatabase& playerNameDB,
                                                        const std::string& defaultName);
    WidgetUserNameInput* PlayerInput = nullptr;
    OrvelButton* SubmitButton = nullptr;
};

class RegistrationChoosePlayerNameMenuController : public Component {
public:
    RegistrationChoosePlayerNameMenuController& Setup(MenuContext& context, const PlayerNameDatabase& playerNameDB,
                                                      const std::string& userNameSuggestion,
                                                      std::function<void(const std::string&)> onUserNameEntered);
};

}
