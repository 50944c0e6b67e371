// Asks for an e-mail address.
#pragma once

#include "hud/menu/menu_context.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

class EnterEmailPopup : public OrvelView {
public:
    // Both callbacks have to close the popup.
    static EnterEmailPopup& Create(MenuContext& context, std::function<void()> onPopupDismiss,
                                   std::function<void(const std::string&)> onEmailEntered);

private:
    void OnSubmitButtonClicked();

    OrvelTextField* _input = nullptr;
    OrvelLabel* _error = nullptr;
    std::function<void(const std::string&)> _onEmailEntered;
};

}
