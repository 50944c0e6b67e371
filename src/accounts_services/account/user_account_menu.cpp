#include "accounts_services/account/user_account_menu.h"

#include "accounts_services/sign_in/enter_email_popup.h"
#include "accounts_services/sign_in/platform_sign_in.h"
#include "accounts_services/sign_in/player_name_menu.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "backend/social/social_service.h"
#include "backend/user_manager.h"
#include "economy/levels/player_level_manager.h"
#include "engine/device/device_input.h"
#include "engine/log.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/widget_avatar_icon.h"

namespace tidewake {

namespace {

StyleRef Paragraph(const char* font, Color color, OrvelAlign alignment) {
    return MenuStyles::Text({.Font = font, .Alignment = alignment, .Color = color, .Padding = {Fixed(0.3f), Fixed(0)}});
}
const StyleRef PlayerNameStyle = Paragraph(OrvelSettings::FontMediumParagraph, BLACK, OrvelAlign::Left),
               PlayerDetailsStyle = Paragraph(OrvelSettings::FontSmallParagraph, BLACK, OrvelAlign::Left),
               GuestWarningStyle = Paragraph(OrvelSettings::FontSmallParagraph, Hex(0xAB0000), OrvelAlign::Center),
               DetailsStyle = Paragraph(OrvelSettings::FontSmallParagraph, BLACK, OrvelAlign::Center);

}

// ---- Account

UserAccountMenuView& UserAccountMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<UserAccountMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_userAccountTitle", WidgetPopup::POPUP_SIZE_MEDIUMSMALL);
    auto& details = view.CreateDetails();
    details.SetPadding(Fixed(0.2f)).SetSize(Fixed(10));
    view._guestWarningLabel = &OrvelLabel::Create(GuestWarningStyle, "txt_userAccountGuestWarning");
    view._guestWarningLabel->SetSize(Fluid(2));
    auto& link = OrvelButton::Create("txt_userAccountLinkButton");
    link.SetSize(Fixed(MenuConstants::ButtonHeight));
    link.AddCallback([&view] { view.Canvas()->Push(UserAccountLinkPopup::Create(*view._context)); });
    auto& logOut = OrvelButton::Create(OrvelSettings::ButtonNegativeStyle(), "txt_userAccountLogOutButton");
    logOut.AddCallback([&view] { view.OnLogOutButtonClicked(); }).SetSize(Fixed(MenuConstants::ButtonHeight));
    popup.Add(Column(details, *view._guestWarningLabel, OrvelSpacer::Create(), link, OrvelSpacer::Create(Fixed(0.5f)),
                     logOut));
    context.Game().Backend().Events().UserPlayerInfoChangedEvent.Join(
        view, [&view](const std::shared_ptr<User>& user) { view._playerNameLabel->SetText(Typed{user->PlayerName}); });
    view.UpdateLinkDetailsLabel();
    return view;
}

OrvelWidget& UserAccountMenuView::CreateDetails() {
    GameContext& game = _context->Game();
    const User& user = *game.Backend().CurrentUser();
    auto& avatar = WidgetAvatarIcon::Create(game.Databases().GearDB(), user);
    avatar.SetSize(Fixed(7));
    _playerNameLabel = &OrvelLabel::Create(PlayerNameStyle, Typed{user.PlayerName});
    auto& edit = OrvelButton::Create(OrvelSettings::TransparentStyle());
    edit.AddCallback([this] { OnEditNameButtonClicked(); }).SetConstraint(OrvelConstraint::Square);
    edit.SetSize(Fixed(MenuConstants::ButtonHeight));
    edit.Add(OrvelIcon::Create("Icons/iconEditPrefab")).SetMargin(Fixed(0.5f));
    auto& name = Row(*_playerNameLabel, edit);
    name.SetSize(Fluid(3));
    auto &level =
             OrvelLabel::Create(PlayerDetailsStyle, "txt_userAccountLevel", {game.Player().LevelManager().GetLevel()}),
         &code = OrvelLabel::Create(PlayerDetailsStyle, "txt_userAccountCode", {user.Uid});
    level.SetSize(Fluid(2));
    code.SetSize(Fluid(2));
    auto& column = Column(name, level, code);
    column.SetPadding({Fixed(0.75f), Fixed(0.75f), Fixed(0.75f), Fixed(-0.5f)});
    return Row(avatar, column);
}

void UserAccountMenuView::UpdateLinkDetailsLabel() {
    _guestWarningLabel->SetVisible(CloudAuthHelper::IsCurrentUserAnonymous());
}

void UserAccountMenuView::OnEditNameButtonClicked() {
    auto& popup = EditNicknamePopup::Create(*_context);
    popup.NameChangedEvent.Join(*this, [this, &popup](const std::string& name) {
        Canvas()->Close(popup);
        _context->Game().Backend().ChangeName(
            name, {},
            _context->PopupCallback("txt_popupUserNameChangedFailedTitle", "txt_popupUserNameChangedFailedDescr"));
    });
    Canvas()->Push(popup);
}

void UserAccountMenuView::OnLogOutButtonClicked() {
    auto& popup = ConfirmationPopup::Show(
        *Canvas(), "txt_userLogOutMenuTitle",
        CloudAuthHelper::IsCurrentUserAnonymous() ? "txt_userLogOutMenuGuestDesc" : "txt_userLogOutMenuDesc",
        "txt_userLogOutMenuLogOut", [this] { _context->Game().Logout(); }, "txt_userLogOutMenuCancel", {});
    auto close = [&popup] { popup.Canvas()->Close(popup); };
    popup.Popup().AddCloseButton(close);
    popup.Popup().AddOutsideAction(close);
}

// ---- Name

EditNicknamePopup& EditNicknamePopup::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<EditNicknamePopup>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_editUserNameTitle", WidgetPopup::POPUP_SIZE_SMALL);
    auto& instructions = OrvelLabel::Create(DetailsStyle, "txt_registrationNameInstructions");
    instructions.SetSize(Fixed(2.5f));
    GameContext& game = context.Game();
    view._playerInput =
        &WidgetUserNameInput::Create(game.Backend().CurrentUser()->PlayerName, "", game.Databases().PlayerNameDB());
    popup.Add(
        Column(OrvelSpacer::Create(Fixed(2)), instructions, OrvelSpacer::Create(Fixed(0.5f)), *view._playerInput));
    view._playerInput->PlayerName().SubmitWith(
        popup.AddButton("txt_editUserNameButton", [&view] { view.OnChangeNameButtonClicked(); }));
    return view;
}

void EditNicknamePopup::OnChangeNameButtonClicked() {
    _playerInput->ValidateName([this](const std::string& name) { NameChangedEvent.Raise(name); });
}

// ---- Ways to sign in

UserAccountLinkPopup& UserAccountLinkPopup::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<UserAccountLinkPopup>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_userAccountLinkTitle", 28);
    auto& details = OrvelLabel::Create(DetailsStyle, "txt_userAccountLinksDetails");
    details.SetSize(Fluid(2));
    auto& column = popup.Add(Column(details));
    for (const AuthProvider& provider : AUTH_PROVIDERS) {
        if (!provider.IsOffered()) continue;
        column.Add(OrvelSpacer::Create(Fixed(0.5f)));
        column.Add(view.CreateLinkButton(provider));
    }
    view.UpdateLinkButtons();
    return view;
}

OrvelButton& UserAccountLinkPopup::CreateLinkButton(const AuthProvider& provider) {
    auto& button = OrvelButton::Create("");
    _linkButtons.emplace_back(&provider, &button);
    button.AddCallback([this, &provider] { OnLinkButtonClicked(provider); })
        .SetMargin(Fixed(0.25f), OrvelSize::Default())
        .SetSize(Fixed(MenuConstants::ButtonHeight));
    button.Label()->SetMargin(Fixed(4), Fixed(0.25f));
    button.Add(OrvelIcon::Create(provider.Icon)).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.75f));
    return button;
}

void UserAccountLinkPopup::OnUpdate() {
    if (_isLinking != CloudAuthHelper::IsLinking()) UpdateLinkButtons();
}

void UserAccountLinkPopup::UpdateLinkButtons() {
    _isLinking = CloudAuthHelper::IsLinking();
    const LocalizationManager& texts = *Canvas()->LocalizationManager();
    std::vector<std::string> platforms = CloudAuthHelper::GetProviderIds();
    for (auto& [provider, button] : _linkButtons) {
        bool isLinked = provider->IsEmail() ? CloudAuthHelper::IsCurrentAccountLinkedToEmail()
                                            : std::ranges::find(platforms, provider->Id) != platforms.end();
        button->SetText(isLinked ? texts.GetString(provider->LinkLabel) + "\n" +
                                       texts.GetString("txt_userAccountLinkedAlready")
                                 : provider->LinkLabel);
        button->SetInteractable(!isLinked && !_isLinking);
    }
}

void UserAccountLinkPopup::OnLinkButtonClicked(const AuthProvider& provider) {
    if (provider.IsEmail()) return OnEmailAccountButtonClicked();
    PlatformSignIn::Ask(*this, _context->System(), *Canvas(), provider, [this](const CloudCredential& other) {
        CloudAuthHelper::LinkWithCredential(other, {}, ErrorPopupHandler());
    });
}

void UserAccountLinkPopup::OnEmailAccountButtonClicked() {
    auto popup = std::make_shared<EnterEmailPopup*>();
    auto close = [popup] { (*popup)->Canvas()->Close(**popup); };
    *popup = &EnterEmailPopup::Create(*_context, close, [this, close](const std::string& address) {
        close();
        GetCurrentUserCredential([this, address](const CloudCredential& current) {
            CloudAuthHelper::LinkWithEmail(current, address, UserManager::GeneratePassword(), {}, ErrorPopupHandler());
        });
    });
    Canvas()->Push(**popup);
}

// Lets the player sign in again with a platform that the account is linked to, and passes the new credential to the
// callback. Without such a platform, as for guests, the callback gets an empty credential.
void UserAccountLinkPopup::GetCurrentUserCredential(std::function<void(CloudCredential)> onCredentialRetrieved) {
    for (const std::string& id : CloudAuthHelper::GetProviderIds()) {
        if (const AuthProvider& provider = *AuthProvider::Find(id); provider.IsOffered() && !provider.IsEmail())
            return PlatformSignIn::Ask(*this, _context->System(), *Canvas(), provider, onCredentialRetrieved);
        LogWarning("GetCurrentUserCredential() isn't handling this SocialPlatform type: " + id);
    }
    onCredentialRetrieved({});
}

Callback<AuthError> UserAccountLinkPopup::ErrorPopupHandler() {
    return {*_context, [&context = *_context](AuthError error) {
                context.ShowAnswer([&context, error] {
                    AlertPopup::Show(context.Canvas(), "txt_userAccountLinkErrorTitle",
                                     CloudAuthHelper::GetErrorMessage(context.Game().Localization(), error),
                                     "txt_userAccountLinkErrorButtonOk");
                });
            }};
}

}
