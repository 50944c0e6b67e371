#include "accounts_services/sign_in/player_name_menu.h"

#include "accounts_services/sign_in/registration_styles.h"
#include "backend/user.h"
#include "gamedata/player_name_database.h"
#include "hud/widgets/menu_styles.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

constexpr float HEADER_HEIGHT = 2, SUBMIT_HEIGHT = 3;
}

WidgetUserNameInput& WidgetUserNameInput::Create(const std::string& name, std::string status,
                                                 const PlayerNameDatabase& playerNameDB) {
    static const StyleRef RandomizeLabelStyle =
        MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel, .Alignment = OrvelAlign::Bottom, .Color = WHITE});
    static const StyleRef StatusStyle = MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph, OrvelAlign::Top);

    auto& widget = OrvelUtil::Create<WidgetUserNameInput>(OrvelSettings::DefaultStyle());
    OrvelLayout& rows = widget.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    OrvelLayout& row = rows.Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    row.SetSize(Fixed(2.5f)).SetPadding(Fixed(0.5f), Fixed(0));
    row.Add(OrvelSpacer::Create(Fixed(3)));
    OrvelTextField& field = row.Add(OrvelTextField::Create(name));
    field.SetMaxChars(User::PLAYER_NAME_MAX_CHAR).SetMargin(Fixed(1), Fixed(0));
    OrvelButton& randomize = row.Add(OrvelButton::Create(OrvelSettings::TransparentStyle()));
    auto suggest = [&field, &playerNameDB] { field.Suggest(playerNameDB.GenerateRandomName()); };
    if (name.empty()) suggest();
    randomize.AddCallback(suggest).SetSize(Fixed(3));
    randomize.Add(OrvelIcon::Create("Icons/iconShufflePrefab"))
        .Add(OrvelLabel::Create(RandomizeLabelStyle, "txt_userRandomizeName"));
    widget._statusLabel = &rows.Add(OrvelLabel::Create(StatusStyle, std::move(status)));
    widget._statusLabel->SetMargin(Fixed(0), Fixed(0.5f)).SetSize(Fixed(2));
    widget._playerName = &field;
    return widget;
}

void WidgetUserNameInput::SetStatus(std::string key, bool isError, std::vector<TextArg> args) {
    constexpr Color ERROR_COLOR = Hex(0xAB0000);
    _statusLabel->SetText(std::move(key), std::move(args)).SetFontColor(isError ? ERROR_COLOR : BLACK);
}

void WidgetUserNameInput::ValidateName(const std::function<void(const std::string&)>& onValidationSuccess) {
    std::string name = StringUtil::Trim(_playerName->GetText());
    if (name.empty()) return SetStatus("txt_registrationPlayerNameEmpty", true);
    if (Utf16Length(name) > User::PLAYER_NAME_MAX_CHAR)
        return SetStatus("txt_registrationPlayerNameTooLong", true, {User::PLAYER_NAME_MAX_CHAR});
    SetStatus("", false);
    onValidationSuccess(name);
}

RegistrationChoosePlayerNameMenuView&
RegistrationChoosePlayerNameMenuView::Create(MenuContext& context, const PlayerNameDatabase& playerNameDB,
                                             const std::string& defaultName) {
    auto& view = OrvelView::Create<RegistrationChoosePlayerNameMenuView>(context.Canvas());
    auto& column = RegistrationLook::AddScreen(view);
    OrvelLayout& box =
        column.Add(OrvelLayout::Create(RegistrationLook::BoxBackgroundStyle(), OrvelDirection::Vertical));
    box.SetSize(Fixed(14)).SetPadding(Fixed(0.8f));
    RegistrationLook::Lower(box, 5);
    OrvelSpacer& header = box.Add(OrvelSpacer::Create(RegistrationLook::HeaderBackgroundStyle(), Fixed(HEADER_HEIGHT)));
    header.SetPadding(Fixed(0.2f), Fluid(0.1f));
    header.Add(OrvelLabel::Create(RegistrationLook::HeaderTextStyle(), "txt_registrationTitle"))
        .SetMargin(Fixed(0.25f), Fixed(0));
    box.Add(OrvelLabel::Create(MenuStyles::Paragraph(OrvelSettings::FontVerySmallParagraph),
                               "txt_registrationNameInstructions"))
        .SetSize(Fixed(2.5f));
    view.PlayerInput =
        &box.Add(WidgetUserNameInput::Create(defaultName, "txt_registrationNameCanBeChanged", playerNameDB));
    view.SubmitButton = &box.Add(OrvelButton::Create("txt_registrationSubmit"));
    view.SubmitButton->SetSize(Fixed(SUBMIT_HEIGHT));
    view.PlayerInput->PlayerName().SubmitWith(*view.SubmitButton);
    column.Add(OrvelSpacer::Create());
    return view;
}

RegistrationChoosePlayerNameMenuController&
RegistrationChoosePlayerNameMenuController::Setup(MenuContext& context, const PlayerNameDatabase& playerNameDB,
                                                  const std::string& userNameSuggestion,
                                                  std::function<void(const std::string&)> onUserNameEntered) {
    auto& view = RegistrationChoosePlayerNameMenuView::Create(context, playerNameDB, userNameSuggestion);
    view.SubmitButton->AddCallback([this, &context, &view, onUserNameEntered] {
        view.PlayerInput->ValidateName([&](const std::string& name) {
            context.Canvas().Close(view);
            onUserNameEntered(name);
            Destroy();
        });
    });
    context.Canvas().Push(view);
    // The screen appears after a reply from the server, perhaps while the player is tapping. Ignore touches at first.
    context.Canvas().Input()->IgnoreTouches(0.5f);
    return *this;
}

}
