// A titled box with one field, a line for what is wrong with it, and a button to submit it.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

class WidgetEmailCredential : public OrvelWidget {
public:
    static WidgetEmailCredential& Create(const char* title, const char* inputLabel, const char* buttonLabel);

    OrvelTextField& Input() const { return *_input; }
    OrvelButton& SubmitButton() const { return *_submitButton; }
    void SetErrorMessage(std::string key) { _errorLabel->SetText(std::move(key)); } // empty: nothing is wrong

private:
    OrvelTextField* _input = nullptr;
    OrvelButton* _submitButton = nullptr;
    OrvelLabel* _errorLabel = nullptr;
};

}
