#include "accounts_services/friends/friends_menu.h"

#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/user_popups.h"
#include "accounts_services/friends/widget_user_compact.h"
#include "app/notices/deep_link_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "backend/token_manager.h"
#include "backend/vrask_manager.h"
#include "engine/log.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/menu/sharing_util.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/popups.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

constexpr float USER_ENTRY_SIZE = 4; // layout units

const StyleRef FriendsButtonStyle =
    OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = Slice9("Slice9/Slice9ButtonWhitePrefab", {0.9f, 0.9f, 0.9f, 1});
        data.PressedBackgroundRendererDescriptor =
            Slice9("Slice9/Slice9ButtonWhitePressedPrefab", {0.85f, 0.85f, 0.85f, 1});
        data.Margin = OrvelSpacingInfo(Fixed(0.2f));
    });
const StyleRef NonFriendsButtonStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
        data.ButtonBackgroundRendererDescriptor = data.PressedBackgroundRendererDescriptor =
            Slice9("Slice9/Slice9TransparentWithBorderPrefab");
        data.Margin = OrvelSpacingInfo(Fixed(0.2f));
    });
const StyleRef TextStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
const StyleRef ErrorStyle = OrvelStyle::On(TextStyle, [](OrvelStyleData& data, const State&) {
    data.Alignment = OrvelAlign::TopLeft;
    data.FontColor = Color{1, 0, 0, 1};
});

// Finds the friend code in a pasted text, which may be the whole invitation that a friend has shared.
std::string FindCode(const std::string& text) {
    auto link = DeepLinkManager::ParseLink(text);
    return StringUtil::Trim(link && link->contains("addfriend") ? link->at("addfriend") : text);
}

OrvelButton& CreateIconButton(const StyleRef& style, const char* icon) {
    auto& button = OrvelButton::Create(style, "");
    button.Label()->SetMargin(Fixed(3), Fixed(0.25f));
    MenuStyles::AddIconAtLeft(button, icon);
    button.SetSize(Fixed(MenuConstants::ButtonHeight));
    return button;
}

}

FriendsMenuView& FriendsMenuView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<FriendsMenuView>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_friendsMenuTitle", WidgetPopup::POPUP_SIZE_BIG);
    view.ShareCodeButton = &CreateIconButton(OrvelSettings::ButtonStyle(), "Icons/iconSharePrefab");
    view.ShareCodeButton->SetText("txt_friendShareCodeButton", {context.Game().PlayerUID()});
    view.EnterFriendCodeButton = &CreateIconButton(MenuStyles::QuietButton(), "Icons/iconAddFriendsPrefab");
    auto& viewport = OrvelViewport::Create(MenuStyles::ShortList);
    view._list = &viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 6));
    popup.Add(Column(*view.ShareCodeButton, *view.EnterFriendCodeButton, viewport));
    view.RefreshFriends();
    SocialEvents& events = context.Game().SocialManager().Events();
    // This event is also raised after each new list of friends.
    events.UsersReceivedEvent.Join(view, [&view](const Users&) { view.RefreshFriends(); });
    events.FriendAddedEvent.Join(view, [&view](const Friend&) { view.RefreshFriends(); });
    events.FriendRemovedEvent.Join(view, [&view](const Friend&) { view.RefreshFriends(); });
    context.Game().ClientContext().ClientsManager().ClientQuitEvent.Join(
        view, [&view, &context](uint64_t, const ClientInfo& gone) {
            SocialManager& social = context.Game().SocialManager();
            if (!social.IsFriend(gone.Config.UID)) return view.RefreshFriends();
            social.SearchPlayers({gone.Config.UID}); // finds out where the friend is now
        });
    return view;
}

void FriendsMenuView::RefreshFriends() {
    GameContext& game = _context->Game();
    bool isFull = game.SocialManager().HasReachedFriendLimit();
    EnterFriendCodeButton->SetText(isFull ? "txt_friendsAddButtonLimitReached" : "txt_friendsAddButton");
    EnterFriendCodeButton->SetInteractable(!isFull);
    std::vector<std::pair<std::shared_ptr<User>, bool>> users; // true for friends
    for (const Friend& known : game.SocialManager().GetFriends()) users.emplace_back(known.PublicUser, true);
    for (const std::shared_ptr<ClientInfo>& client : game.ClientContext().ClientsManager().GetClients())
        if (auto& user = client->User;
            user && user->Uid != game.PlayerUID() && !game.SocialManager().IsFriend(user->Uid))
            users.emplace_back(user, false);

    // This runs often. As long as the same players are listed, their cards are updated, not replaced, because the
    // player may be touching one of them.
    auto isOf = [](auto& user, auto& card) {
        return user.first->Uid == card.first->User()->Uid && user.second == card.second;
    };
    if (!users.empty() && std::ranges::equal(users, _cards, isOf)) {
        for (size_t i = 0; i < users.size(); ++i) _cards[i].first->UpdatePlayerInfo(users[i].first);
        return;
    }
    if (!_cards.empty() && HasFocus()) Canvas()->Input()->IgnoreTouches();
    _list->Clear();
    _cards.clear();
    for (auto& [user, isFriend] : users) {
        if (!isFriend && (_cards.empty() || _cards.back().second))
            _list->Add(OrvelLabel::Create(TextStyle, "txt_friendsSuggestionTitle")).SetSize(Fixed(2));
        AddUser(user, isFriend);
    }
    if (users.empty()) _list->Add(OrvelLabel::Create(TextStyle, "txt_friendsEmpty")).SetSize(Fixed(USER_ENTRY_SIZE));
}

void FriendsMenuView::AddUser(const std::shared_ptr<User>& user, bool isFriend) {
    auto& card =
        WidgetUserCompact::Create(isFriend ? FriendsButtonStyle : NonFriendsButtonStyle, *_context, user, isFriend);
    _cards.emplace_back(&card, isFriend);
    card.AddCallback([this, &card] { UserClickEvent.Raise(card.User()); });
    auto& row = _list->Add(Row(card));
    row.SetSize(Fixed(USER_ENTRY_SIZE));
    if (isFriend) return;
    auto& add = row.Add(OrvelButton::Create());
    add.AddCallback([this, user] { AddFriendClickEvent.Raise(user); });
    add.Add(OrvelIcon::Create("Icons/iconAddFriendsPrefab")).SetMargin(Fixed(0.5f));
    add.SetMargin(OrvelSize::Default(), Fixed(0.2f)).SetSize(Fixed(4));
}

EnterFriendCodeView& EnterFriendCodeView::Create(GameMenuContext& context) {
    constexpr int CodeMaxLength = 8;
    auto& view = OrvelView::Create<EnterFriendCodeView>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_friendsAddTitle", WidgetPopup::POPUP_SIZE_SMALL);
    view._txtFriendCode = &OrvelTextField::Create("");
    view._txtFriendCode->SetMaxChars(CodeMaxLength).ForceLowercase().SetFinder(FindCode).KeepEnabledAfterSubmit();
    view._txtFriendCode->SetSize(Fixed(MenuConstants::TextFieldHeight));
    view._error = &OrvelLabel::Create(ErrorStyle, "txt_friendsAddError");
    view._error->SetVisible(false);
    popup.Add(Column(OrvelLabel::Create(TextStyle, "txt_friendsAddDescription"), OrvelSpacer::Create(),
                     *view._txtFriendCode, *view._error));
    view._txtFriendCode->SubmitWith(popup.AddButton("txt_continue", [&view] { view.Submit(); }));
    popup.SetVerticalOffset(5);
    view._txtFriendCode->ShowKeyboard();
    return view;
}

void EnterFriendCodeView::Submit() {
    std::string code = _txtFriendCode->GetText();
    _error->SetVisible(code.empty());
    if (!code.empty()) FriendCodeEnteredEvent.Raise(code);
}

FriendsMenuController& FriendsMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    _linksGenerator = &NewChild<DeepLinkGenerator>(*this);
    SocialManager& social = context.Game().SocialManager();
    SocialEvents& events = social.Events();
    events.AlreadyFriendEvent.Join(*this, [this](const std::string& uid) {
        ShowMessage("txt_popupFriendAlreadyFriendTitle", "txt_popupFriendAlreadyFriend", uid);
    });
    events.FriendNotFoundEvent.Join(*this, [this](const std::string& uid) {
        ShowMessage("txt_popupFriendNotFoundTitle", "txt_popupFriendNotFound", uid);
    });
    events.FriendLimitReachedEvent.Join(*this, [this, &social](const std::string&) {
        ShowMessage("txt_popupFriendLimitReachedTitle", social.HasReachedFriendLimit()
                                                            ? "txt_popupFriendLimitReached"
                                                            : "txt_popupFriendLimitReachedByOther");
    });
    events.FriendYourselfEvent.Join(*this,
                                    [this] { ShowMessage("txt_popupFriendYourselfTitle", "txt_popupFriendYourself"); });
    auto tellFailure = [this](const std::string&) {
        ShowMessage("txt_errorCloudAuthConnectionTitle", "txt_errorCloudAuthConnectionDesc");
    };
    events.FriendAddedErrorEvent.Join(*this, tellFailure);
    events.FriendRemovedErrorEvent.Join(*this, tellFailure);
    social.FollowLinks(*this);
    return *this;
}

void FriendsMenuController::ShowMessage(const char* title, const char* message, const std::string& uid) {
    _context->ShowAnswer([this, title, text = _context->Game().Localization().GetString(message, {Typed{uid}})] {
        MessagePopup::Show(_context->Canvas(), title, text);
    });
}

void FriendsMenuController::ShowFriendList() {
    GameContext& game = _context->Game();
    SocialManager& social = game.SocialManager();
    auto& view = FriendsMenuView::Create(*_context);
    view.ShareCodeButton->AddCallback([this] { ShareCode(); });
    view.EnterFriendCodeButton->AddCallback([this, &social] {
        auto& entry = EnterFriendCodeView::Create(*_context);
        entry.FriendCodeEnteredEvent.Join(*this, [this, &social, &entry](const std::string& code) {
            _context->Canvas().Close(entry);
            social.AddFriend(code);
        });
        _context->Canvas().Push(entry);
    });
    view.UserClickEvent.Join(*this, [this, &social](const std::shared_ptr<User>& user) {
        if (const Friend* known = social.GetFriend(user->Uid)) ShowFriend(*known);
    });
    view.AddFriendClickEvent.Join(*this, [&social](const std::shared_ptr<User>& user) { social.AddFriend(user->Uid); });
    _context->Canvas().Push(view);
    social.FetchFriends();
    std::vector<std::string> others;
    for (const std::shared_ptr<ClientInfo>& client : game.ClientContext().ClientsManager().GetClients())
        if (client->Config.UID != game.PlayerUID() && !social.IsFriend(client->Config.UID))
            others.push_back(client->Config.UID);
    if (!others.empty()) social.SearchPlayers(others);
}

void FriendsMenuController::ShareCode() {
    auto share = [this](const std::string& url) {
        _addFriendUrl = url;
        SharingUtil::ShareText(_context->Canvas(),
                               _context->Game().Localization().GetString("txt_friendShareCodeMessage") + " " + url);
    };
    if (!_addFriendUrl.empty()) return share(_addFriendUrl);
    _linksGenerator->Generate("addfriend", _context->Game().PlayerUID(), share, [this] {
        ShowMessage("txt_friendShareCodeFailedTitle", "txt_friendShareCodeFailedMessage");
    });
}

void FriendsMenuController::ShowFriend(const Friend& shown) {
    auto& popup = FriendPopup::Create(*_context, shown);
    std::string uid = shown.Uid;
    popup.JoinButton->AddCallback([this, uid, &popup] { Join(uid, popup); });
    popup.InviteButton->AddCallback([this, uid, &popup] {
        popup.SetInvited(true);
        _context->Game().Backend().VraskManager()->Invite(
            uid, _context->PopupCallback("txt_friendInvitedTitle", "txt_friendInvitedMessage"),
            {popup, [&popup] { popup.SetInvited(false); }}); // on failure, the player can try again
    });
    popup.RemoveButton->AddCallback([this, shown, &popup] { ConfirmRemoval(shown, popup); });
    _context->Canvas().Push(popup);
}

// Joins the friend's room. Requests the room from the backend first, because the popup may be out of date.
void FriendsMenuController::Join(const std::string& uid, OrvelView& popup) {
    auto& wait = BlockingView::Create(_context->Canvas(), "JOININ'");
    _context->Canvas().Push(wait);
    _context->Game().Backend().Token()->SearchPlayers(
        {uid},
        {*this, [this, uid, &wait, &popup](const std::vector<std::string>&, const std::vector<PlayerRecord>& players) {
             std::string room = players.empty() ? "" : players[0].RoomID;
             bool isComing = !room.empty() && room == _context->Game().Backend().Token()->LastConnectedRoom();
             if (!room.empty() && !isComing) return _context->Game().ConnectToRoom(room, uid);
             _context->Canvas().Close(wait);
             _context->Canvas().Close(popup);
             if (isComing) {
                 _context->Canvas().Pop(); // also close the list, so that the friend's boat can be seen
                 return _context->Canvas().Input()->IgnoreTouches();
             }
             SocialManager& social = _context->Game().SocialManager();
             const Friend* gone = social.GetFriend(uid);
             if (!gone) return;
             if (gone->PublicUser->PlayerRecord) gone->PublicUser->PlayerRecord->RoomID.clear();
             social.Events().UsersReceivedEvent.Raise({gone->PublicUser}); // updates the list behind the popup
             // Open the popup again, which now shows the friend as offline.
             ShowFriend(*gone);
         }});
}

void FriendsMenuController::ConfirmRemoval(const Friend& shown, OrvelView& popup) {
    auto remove = [this, uid = shown.Uid, &popup] {
        _context->Canvas().Close(popup);
        _context->Game().SocialManager().RemoveFriend(uid);
    };
    auto& question = ConfirmationPopup::Show(
        _context->Canvas(), "txt_friendRemoveConfirmationTitle",
        _context->Game().Localization().GetString("txt_friendRemoveConfirmationMsg", {Typed{shown.PlayerName()}}),
        "txt_friendRemoveConfirmationButton", remove, "txt_friendRemoveMenuCancel", {});
    auto close = [&question] { question.Canvas()->Close(question); };
    question.Popup().AddCloseButton(close);
    question.Popup().AddOutsideAction(close);
}

}
