#include "accounts_services/sign_in/registration_menu.h"

#include "accounts_services/sign_in/platform_sign_in.h"
#include "accounts_services/sign_in/registration_email_menu.h"
#include "accounts_services/sign_in/registration_styles.h"
#include "app/shell/system_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "hud/widgets/popups.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;
constexpr float BUTTON_HEIGHT = 4;

// Style with a dark background, for the panel and the guest button
StyleRef PlateStyle(StyleRef base, float alpha) {
    return OrvelStyle::On(std::move(base), [alpha](OrvelStyleData& data, const State&) {
        DescriptorRef plate = Slice9("Slice9/Slice9DarkWithBorderPrefab", WHITE.WithAlpha(alpha));
        data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor = plate;
        data.PressedBackgroundRendererDescriptor = plate;
    });
}
const StyleRef ProviderPanelStyle = PlateStyle(OrvelSettings::DefaultStyle(), 0.6f);
const StyleRef GuestStyle = PlateStyle(OrvelSettings::DefaultStyle(), 0.8f);
const StyleRef DevStyle = OrvelStyle::On(OrvelSettings::ButtonSpecialStyle(), [](OrvelStyleData& data, const State&) {
    data.FontName = OrvelSettings::FontSmallLabel;
});

OrvelButton& CreateLoginButton(const char* label, const char* iconPath, StyleRef style) {
    OrvelButton& button = OrvelButton::Create(std::move(style), label);
    button.SetSize(Fixed(BUTTON_HEIGHT)).SetMargin(Fixed(0.25f), Fixed(0.25f));
    button.Label()->SetMargin(Fixed(4), Fixed(0)); // leaves space for the icon
    if (iconPath) button.Add(OrvelIcon::Create(iconPath)).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.75f));
    return button;
}

}

RegistrationMenuView& RegistrationMenuView::Create(MenuContext& context) {
    auto& view = OrvelView::Create<RegistrationMenuView>(context.Canvas());
    view.Setup(context.System().IsDev());
    return view;
}

void RegistrationMenuView::Setup(bool isDev) {
    auto& column = RegistrationLook::AddScreen(*this);
    OrvelLayout& providers = column.Add(OrvelLayout::Create(ProviderPanelStyle, OrvelDirection::Vertical));
    for (const AuthProvider& provider : AUTH_PROVIDERS)
        if (provider.IsOffered())
            providers.Add(CreateLoginButton(provider.LoginLabel, provider.Icon, OrvelSettings::ButtonStyle()))
                .AddCallback([this, &provider] { LoginButtonClickedEvent.Raise(provider); });
    LoginGuestButton = &providers.Add(CreateLoginButton("txt_registrationLoginGuest", nullptr, GuestStyle));
    providers.SetPadding(Fixed(1)).SetSize(Fixed(BUTTON_HEIGHT * float(providers.GetChilds().size()) + 2));
    column.Add(OrvelSpacer::Create(0.5f));
    if (isDev) {
        DevButton = &column.Add(OrvelButton::Create(DevStyle, "DEV"));
        DevButton->SetSize(Fixed(BUTTON_HEIGHT));
    }
}

RegistrationMenuController& RegistrationMenuController::Setup(MenuContext& context, SystemContext& systemContext,
                                                              Registered onRegistered) {
    _context = &context;
    _systemContext = &systemContext;
    _onRegistered = std::move(onRegistered);
    _registrationEmailController = &Object().Add<RegistrationEmailMenuController>().Setup(
        context, {*this, &RegistrationMenuController::OnCloudUserSignedIn},
        {*this, &RegistrationMenuController::HideBlockingScreen});
    ShowRegistrationView();
    return *this;
}

void RegistrationMenuController::ShowRegistrationView() {
    auto& view = RegistrationMenuView::Create(*_context);
    _registrationView = view;
    view.LoginButtonClickedEvent.Join(*this, &RegistrationMenuController::OnLoginButtonClicked);
    view.LoginGuestButton->AddCallback([this] { OnLoginGuestButtonClicked(); });
    if (view.DevButton)
        view.DevButton->AddCallback([this] {
            _context->Canvas().Close(*_registrationView);
            _systemContext->LoadDevContext(true);
        });
    _context->Canvas().Push(view);
}

void RegistrationMenuController::OnLoginGuestButtonClicked() {
    ShowBlockingScreen();
    CloudAuthHelper::SignInAnonymously({*this, &RegistrationMenuController::OnCloudUserSignedIn},
                                       {*this, &RegistrationMenuController::OnCloudUserSignInFailed});
}

void RegistrationMenuController::OnLoginButtonClicked(const AuthProvider& provider) {
    if (provider.IsEmail()) return _registrationEmailController->ShowEmailCreationAccountMenu();
    PlatformSignIn::Ask(*this, *_systemContext, _context->Canvas(), provider, [this](const CloudCredential& own) {
        ShowBlockingScreen();
        CloudAuthHelper::SignInWithCredential(own, {*this, &RegistrationMenuController::OnCloudUserSignedIn},
                                              {*this, &RegistrationMenuController::OnCloudUserSignInFailed});
    });
}

void RegistrationMenuController::OnCloudUserSignedIn(const std::string& identityToken, const std::string& userName) {
    HideBlockingScreen();
    if (_registrationView.Live()) _context->Canvas().Close(*_registrationView);
    _onRegistered(identityToken, userName);
    _registrationEmailController->Destroy();
    Destroy();
}

void RegistrationMenuController::OnCloudUserSignInFailed(AuthError error) {
    HideBlockingScreen();
    OrvelCanvas& canvas = _context->Canvas();
    canvas.Push(AlertPopup::Create(canvas, "txt_registrationErrorTitle",
                                   CloudAuthHelper::GetErrorMessage(*_systemContext->LocalizationManager(), error),
                                   "txt_registrationErrorButtonOk", [&canvas] { canvas.Pop(); }));
}

void RegistrationMenuController::ShowBlockingScreen() {
    if (_blockingView.Live()) return;
    _blockingView = BlockingView::Create(_context->Canvas(), "SIGNIN' IN");
    _context->Canvas().Push(*_blockingView);
}

void RegistrationMenuController::HideBlockingScreen() {
    if (_blockingView.Live()) _context->Canvas().Close(*_blockingView);
    _blockingView = nullptr;
}

}
