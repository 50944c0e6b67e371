// A titled box with a text field, a line for error messages, and a submit button.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

class WidgetEmailCredential : public OrvelWidget {
public:
    static WidgetEmailCredential& Create(const char* title, const char* inputLabel, const char* buttonLabel);

    OrvelTextField& Input() const { return *_input; }
    OrvelButton& SubmitButton() const { return *_submitButton; }
    void SetErrorMessage(std::string key) { _errorLabel->SetText(std::move(key)); } // an empty key clears it

private:
    OrvelTextField* _input = nullptr;
    OrvelButton* _submitButton = nullptr;
    OrvelLabel* _errorLabel = nullptr;
};

}
