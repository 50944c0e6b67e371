// A checkbox with a label next to it.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_icon.h"

namespace tidewake {

class WidgetCheckbox : public OrvelButton {
public:
    static WidgetCheckbox& Create(std::string labelText);
    void SetChecked(bool isChecked);
    void Toggle() { SetChecked(!_isChecked); }
    Event<bool> ToggleEvent;

private:
    OrvelIcon* _checkedIcon = nullptr;
    bool _isChecked = false;
};

}
