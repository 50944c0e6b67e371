#include "accounts_services/sign_in/widget_email_credential.h"

#include "accounts_services/sign_in/registration_styles.h"
#include "hud/widgets/menu_styles.h"

namespace tidewake {

WidgetEmailCredential& WidgetEmailCredential::Create(const char* title, const char* inputLabel,
                                                     const char* buttonLabel) {
    auto& widget = OrvelUtil::Create<WidgetEmailCredential>(OrvelSettings::DefaultStyle());
    widget.SetSize(Fixed(17));
    OrvelLayout& rows =
        widget.Add(OrvelLayout::Create(RegistrationLook::BoxBackgroundStyle(), OrvelDirection::Vertical));
    rows.SetPadding(Fixed(1), Fixed(0.5f));

    OrvelSpacer& header = rows.Add(OrvelSpacer::Create(RegistrationLook::HeaderBackgroundStyle(), Fixed(4)));
    header.SetPadding(Fixed(0.25f), Fixed(0.25f)).SetMargin(Fixed(0), Fixed(0.5f));
    header.Add(OrvelLabel::Create(RegistrationLook::HeaderTextStyle(), title)).SetMargin(Fixed(0.25f), Fixed(0));
    rows.Add(OrvelLabel::Create(MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph), inputLabel))
        .SetSize(Fixed(2));
    widget._input = &rows.Add(OrvelTextField::Create("")).SetMaxChars(64);
    widget._input->SetSize(Fixed(4)).SetMargin(Fixed(0.25f), Fixed(0.25f));
    widget._errorLabel = &rows.Add(OrvelLabel::Create(
        MenuStyles::Text({.Font = OrvelSettings::FontVerySmallParagraph, .Color = Color{1, 0, 0, 1}}), ""));
    widget._errorLabel->SetPadding(Fixed(0.25f), Fixed(0.25f)).SetSize(Fixed(1.5f));
    widget._submitButton = &rows.Add(OrvelButton::Create(buttonLabel));
    widget._submitButton->AddCallback([&widget] { widget.SetErrorMessage(""); })
        .SetSize(Fixed(4.5f))
        .SetMargin(Fixed(0), Fixed(0.5f));
    widget._input->SubmitWith(*widget._submitButton);
    return widget;
}

}
