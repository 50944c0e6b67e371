#include "accounts_services/sign_in/registration_email_menu.h"

#include "accounts_services/sign_in/enter_email_popup.h"
#include "accounts_services/sign_in/registration_styles.h"
#include "accounts_services/sign_in/widget_email_credential.h"
#include "app/shell/system_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "backend/user_manager.h"
#include "hud/widgets/popups.h"

namespace tidewake {

RegistrationAskEmailMenuView& RegistrationAskEmailMenuView::Create(MenuContext& context) {
    OrvelCanvas& canvas = context.Canvas();
    auto& view = OrvelView::Create<RegistrationAskEmailMenuView>(canvas);
    auto& column = RegistrationLook::AddScreen(view);
    view.CredentialWidget = &column.Add(WidgetEmailCredential::Create(
        "txt_emailAccountCreationTitle", "txt_emailAccountFieldEmail", "txt_emailAccountRegisterButton"));
    view.CredentialWidget->Input().UseEmailKeyboard();
    RegistrationLook::Lower(*view.CredentialWidget, 8.5f);
    column.Add(OrvelSpacer::Create());
    column.Add(OrvelButton::Create(OrvelSettings::ButtonSpecialStyle(), "txt_emailAccountBackButton"))
        .AddCallback([&canvas, &view] { canvas.Close(view); })
        .SetSize(Fixed(4))
        .SetMargin(Fixed(0.25f));
    return view;
}

RegistrationAskPasswordMenuView& RegistrationAskPasswordMenuView::Create(MenuContext& context) {
    OrvelCanvas& canvas = context.Canvas();
    auto& view = OrvelView::Create<RegistrationAskPasswordMenuView>(canvas);
    WidgetPopup& popup = view.Add(WidgetPopup::Create(canvas, "txt_askPasswordTitle", 29));
    auto close = [&canvas, &view] { canvas.Close(view); };
    popup.AddCloseButton(close);
    popup.AddOutsideAction(close);
    OrvelLayout& rows = popup.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    view.CredentialWidget = &rows.Add(WidgetEmailCredential::Create(
        "txt_emailAccountLoginTitle", "txt_emailAccountFieldPassword", "txt_emailAccountLoginButton"));
    view.CredentialWidget->Input().SetPasswordMode();
    view.ForgotPasswordButton = &rows.Add(OrvelButton::Create("txt_emailAccountPasswordForgotButton"));
    view.ForgotPasswordButton->SetSize(Fixed(4.5f)).SetMargin(Fixed(1), Fixed(0.5f));
    return view;
}

RegistrationEmailMenuController& RegistrationEmailMenuController::Setup(MenuContext& context,
                                                                        SignedIn onCloudUserSignedIn,
                                                                        Callback<> onCloudUserSignInFailed) {
    _context = &context;
    _onCloudUserSignedIn = std::move(onCloudUserSignedIn);
    _onCloudUserSignInFailed = std::move(onCloudUserSignInFailed);
    _password = UserManager::GeneratePassword();
    return *this;
}

void RegistrationEmailMenuController::ShowEmailCreationAccountMenu() {
    auto& view = RegistrationAskEmailMenuView::Create(*_context);
    _askEmailView = view;
    _emailWidget = view.CredentialWidget;
    _emailWidget->SubmitButton().AddCallback([this] { OnEmailRegisterButtonClicked(); });
    _context->Canvas().Push(view);
}

void RegistrationEmailMenuController::OnEmailRegisterButtonClicked() {
    if (_isWaiting || !_emailWidget.Live()) return;
    _email = _emailWidget->Input().GetText();
    if (_email.empty()) return _emailWidget->SetErrorMessage("txt_emailAccountFieldEmailEmpty");
    _isWaiting = true;
    CloudAuthHelper::CreateUserWithEmail(_email, _password, {*this, &RegistrationEmailMenuController::OnSignedIn},
                                         {*this, &RegistrationEmailMenuController::OnEmailAccountCreationFailed});
}

void RegistrationEmailMenuController::OnEmailAccountCreationFailed(AuthError error) {
    _isWaiting = false;
    bool isTaken = error == AuthError::EmailAlreadyInUse;
    bool belongsToOther = error == AuthError::WrongPassword || (isTaken && !_mayExist);
    if (!isTaken && !belongsToOther) _mayExist = true;
    if (!_emailWidget.Live()) return; // the player has gone back
    if (belongsToOther) return AskPassword();
    if (isTaken) return SignInToCreatedAccount();
    _emailWidget->SetErrorMessage(MessageOf(error));
    _onCloudUserSignInFailed();
}

// Signs in to an account that an earlier request has created, although the reply to that request was lost. That
// request used a random password, which only this object knows.
void RegistrationEmailMenuController::SignInToCreatedAccount() {
    _isWaiting = true;
    CloudAuthHelper::SignInWithEmail(_email, _password, {*this, &RegistrationEmailMenuController::OnSignedIn},
                                     {*this, &RegistrationEmailMenuController::OnEmailAccountCreationFailed});
}

void RegistrationEmailMenuController::AskPassword() {
    auto& view = RegistrationAskPasswordMenuView::Create(*_context);
    _askPasswordView = view;
    _passwordWidget = view.CredentialWidget;
    _passwordWidget->SubmitButton().AddCallback([this] { OnEmailLoginButtonClicked(); });
    view.ForgotPasswordButton->AddCallback([this] { OnPasswordForgotButtonClicked(); });
    _context->Canvas().Push(view);
}

void RegistrationEmailMenuController::OnEmailLoginButtonClicked() {
    if (_isWaiting || !_passwordWidget.Live()) return;
    const std::string& password = _passwordWidget->Input().GetText();
    if (password.empty()) return _passwordWidget->SetErrorMessage("txt_emailAccountFieldPasswordEmpty");
    _isWaiting = true;
    CloudAuthHelper::SignInWithEmail(_email, password, {*this, &RegistrationEmailMenuController::OnSignedIn},
                                     {*this, [this](AuthError error) {
                                          _isWaiting = false;
                                          if (!_passwordWidget.Live()) return; // the player has gone back
                                          _passwordWidget->SetErrorMessage(MessageOf(error));
                                          if (error == AuthError::WrongPassword) _passwordWidget->Input().ClearText();
                                          _onCloudUserSignInFailed();
                                      }});
}

void RegistrationEmailMenuController::OnSignedIn(const std::string& token, const std::string& userName) {
    _isWaiting = false;
    Close(_resetView);
    Close(_askPasswordView);
    Close(_askEmailView);
    _onCloudUserSignedIn(token, userName);
}

void RegistrationEmailMenuController::OnPasswordForgotButtonClicked() {
    OrvelCanvas& canvas = _context->Canvas();
    auto tell = [&canvas](const char* title, std::string message, const char* button) {
        canvas.Push(AlertPopup::Create(canvas, title, std::move(message), button, [&canvas] { canvas.Pop(); }));
    };
    _resetView = EnterEmailPopup::Create(
        *_context, [this] { Close(_resetView); },
        [this, tell](const std::string& email) {
            Close(_resetView);
            CloudAuthHelper::ResetPassword(
                email,
                {*this,
                 [tell] {
                     tell("txt_forgotPasswordSuccessTitle", "txt_forgotPasswordSuccessMessage",
                          "txt_forgotPasswordSuccessButtonOk");
                 }},
                {*this, [this, tell](AuthError error) {
                     tell("txt_forgotPasswordFailedTitle", MessageOf(error), "txt_forgotPasswordFailedButtonOk");
                 }});
        });
    canvas.Push(*_resetView);
}

std::string RegistrationEmailMenuController::MessageOf(AuthError error) const {
    return CloudAuthHelper::GetErrorMessage(*_context->System().LocalizationManager(), error);
}

void RegistrationEmailMenuController::Close(Weak<OrvelView>& view) {
    if (view.Live()) _context->Canvas().Close(*view);
    view = nullptr;
}

}
