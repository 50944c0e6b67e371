#include "accounts_services/friends/user_popups.h"

#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/widget_user_compact.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "backend/vrask_manager.h"
#include "common/enum_util.h"
#include "common/game_date_time.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/chat_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/popups.h"
#include "rewards_inventory/gear/widget_boat.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

const StyleRef ButtonDetailsStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph, OrvelAlign::Left);
const StyleRef ConfirmationStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);

WidgetUserCompact& CreateCard(GameMenuContext& context, std::shared_ptr<User> user) {
    auto& card = WidgetUserCompact::Create(OrvelSettings::TransparentStyle(), context, std::move(user));
    card.SetMargin(Fixed(0.2f)).SetPadding(Fixed(0.2f)).SetSize(Fixed(5));
    return card;
}

OrvelLabel& CreateDetails(const char* text = "") { return OrvelLabel::Create(ButtonDetailsStyle, text); }

// A button with a description below it
OrvelWidget& CreateBlock(OrvelButton& button, OrvelLabel& details) {
    button.Label()->SetMargin(OrvelSize::Default(), Fixed(0.25f));
    button.SetSize(Fixed(MenuConstants::ButtonHeight));
    auto& block = Column(button, details);
    block.SetSize(Fixed(5));
    return block;
}

OrvelButton& CreateIconButton(const StyleRef& style, const char* label, const char* icon) {
    auto& button = OrvelButton::Create(style, label);
    button.Add(OrvelIcon::Create(icon)).SetAlignment(OrvelAlign::Left).SetMargin(Fixed(0.4f));
    return button;
}

}

UserPopup& UserPopup::Create(GameMenuContext& context, std::shared_ptr<User> user) {
    auto& view = OrvelView::Create<UserPopup>(context.Canvas());
    view._context = &context;
    view._uid = user->Uid;
    auto& popup = WidgetPopup::CreateClosable(view, "", WidgetPopup::POPUP_SIZE_MEDIUM);
    popup.SetTitle("{0}", {Typed{user->PlayerName}});
    view._userWidget = &CreateCard(context, user);
    view._toggleMuteButton = &OrvelButton::Create(MenuStyles::QuietButton(), "");
    view._toggleFriendButton = &OrvelButton::Create("");
    view._friendIcon = &view._toggleFriendButton->Add(OrvelSpacer::Create());
    view._boat = &OrvelSpacer::Create(2.f);
    ClientsManager& clients = context.Game().ClientContext().ClientsManager();
    if (auto client = clients.GetClient(user->Uid)) view.ShowBoat(*client);
    auto& report = OrvelButton::Create(MenuStyles::QuietButton(), "txt_userReportButton");
    report.AddCallback([&view] { view.Report(); }).SetSize(Fixed(MenuConstants::ButtonHeight));
    popup.Add(Column(*view._userWidget, *view._boat, OrvelSpacer::Create(Fixed(1)),
                     CreateBlock(*view._toggleMuteButton, CreateDetails("txt_userDetailsMuteDescription")),
                     CreateBlock(*view._toggleFriendButton, CreateDetails()), report));
    view.RefreshUser();

    ChatManager& chat = context.Game().ChatManager();
    SocialManager& social = context.Game().SocialManager();
    view._toggleMuteButton->AddCallback(
        [&chat, uid = view._uid] { chat.IsUserMuted(uid) ? chat.UnmuteUser(uid) : chat.MuteUser(uid); });
    view._toggleFriendButton->AddCallback(
        [&social, &view] { *view._isFriend ? social.RemoveFriend(view._uid) : social.AddFriend(view._uid); });
    clients.ReceiveClientInfoEvent.Join(view, [&view](uint64_t, const ClientInfo& client) {
        if (client.Config.UID == view._uid) view.ShowBoat(client);
    });
    clients.ClientQuitEvent.Join(view, [&view, &social](uint64_t, const ClientInfo& gone) {
        if (gone.Config.UID == view._uid) social.SearchPlayers({view._uid}); // finds out where the player is now
    });
    chat.Events().UserMutedEvent.Join(view, [&view](const std::string&, bool) { view.RefreshUser(); });
    social.Events().FriendAddedEvent.Join(view, [&view](const Friend&) { view.RefreshUser(); });
    social.Events().FriendRemovedEvent.Join(view, [&view](const Friend&) { view.RefreshUser(); });
    social.Events().UsersReceivedEvent.Join(view, [&view, &popup, &social](const Users& users) {
        if (social.IsFriend(view._uid)) view.RefreshUser(); // the other player may have started the friendship
        for (const std::shared_ptr<User>& known : users) {
            if (known->Uid != view._uid) continue;
            popup.SetTitle("{0}", {Typed{known->PlayerName}});
            view._userWidget->UpdatePlayerInfo(known);
        }
    });
    social.SearchPlayers({view._uid});
    return view;
}

// Shows the player's boat. A player who changes gear joins again with a new client id, and the boat is then replaced.
void UserPopup::ShowBoat(const ClientInfo& client) {
    const KitLoadout* loadout = _context->Game().KitManager().GetLoadout(client.ClientID);
    if (!loadout || std::exchange(_shownClient, client.ClientID) == client.ClientID) return;
    _boat->Clear().Add(WidgetBoat::Create(*loadout)).Object().SetScale(1.2f);
}

void UserPopup::RefreshUser() {
    bool isMuted = _context->Game().ChatManager().IsUserMuted(_uid),
         isFriend = _context->Game().SocialManager().IsFriend(_uid);
    _toggleMuteButton->SetText(isMuted ? "txt_userDetailsUnmuteButton" : "txt_userDetailsMuteButton");
    if (_isFriend == isFriend) return;
    // The button now does the opposite. Ignore touches for a moment, so that the player can read its new text first.
    if (_isFriend && HasFocus()) Canvas()->Input()->IgnoreTouches();
    _isFriend = isFriend;
    _toggleFriendButton->SetText(isFriend ? "txt_userDetailsRemoveFriendButton" : "txt_userDetailsAddFriendButton");
    _friendIcon->Clear();
    _friendIcon->Add(OrvelIcon::Create(isFriend ? "Icons/iconRemoveFriendPrefab" : "Icons/iconAddFriendsPrefab"))
        .SetAlignment(OrvelAlign::Left)
        .SetMargin(Fixed(0.4f));
    _toggleFriendButton->SetStyle(isFriend ? OrvelSettings::ButtonNegativeStyle() : OrvelSettings::ButtonStyle());
}

void UserPopup::Report() {
    auto& question = ReportUserConfirmation::Create(*_context, _userWidget->User()->PlayerName);
    question.ReasonSelectedEvent.Join(*this, [this, &question](ReportUserReason reason) {
        Canvas()->Close(question);
        _context->Game().Backend().VraskManager()->ReportUser(
            _uid, reason, _context->PopupCallback("txt_userReportThanksTitle", "txt_userReportThanksMessage"),
            _context->PopupCallback("txt_errorCloudAuthConnectionTitle", "txt_errorCloudAuthConnectionDesc"));
    });
    Canvas()->Push(question);
}

ReportUserConfirmation& ReportUserConfirmation::Create(GameMenuContext& context, const std::string& playerName) {
    auto& view = OrvelView::Create<ReportUserConfirmation>(context.Canvas());
    auto& popup = WidgetPopup::CreateClosable(view, "txt_userReportConfirmationTitle", WidgetPopup::POPUP_SIZE_MEDIUM);
    auto& message = OrvelLabel::Create(ConfirmationStyle, "txt_userReportConfirmationMsg", {Typed{playerName}});
    message.SetSize(Fluid(2));
    auto& viewport = OrvelViewport::Create(MenuStyles::ShortList);
    viewport.SetSize(Fluid(4));
    auto& reasons = viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    for (ReportUserReason reason : EnumUtil::Values<ReportUserReason>()) {
        auto& button = OrvelButton::Create("txt_userReportReason" + std::string(EnumUtil::Name(reason)));
        button.Label()->SetMargin(Fixed(0.5f));
        button.AddCallback([&view, reason] { view.ReasonSelectedEvent.Raise(reason); });
        reasons.Add(button.SetMargin(Fixed(0.25f)).SetSize(Fixed(3.75f)));
    }
    popup.Add(Column(message, viewport));
    return view;
}

FriendPopup& FriendPopup::Create(GameMenuContext& context, const Friend& shown) {
    auto& view = OrvelView::Create<FriendPopup>(context.Canvas());
    view._context = &context;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_popupFriendTitle", WidgetPopup::POPUP_SIZE_MEDIUM);
    const StyleRef& special = OrvelSettings::ButtonSpecialStyle();
    view._card = &CreateCard(context, shown.PublicUser);
    view.JoinButton = &CreateIconButton(special, "", "Icons/iconJoinPrefab");
    view.InviteButton = &CreateIconButton(special, "txt_friendInvite", "Icons/iconInvitePrefab");
    view.RemoveButton = &CreateIconButton(OrvelSettings::ButtonNegativeStyle(), "txt_friendRemoveConfirmationButton",
                                          "Icons/iconRemoveFriendPrefab");
    view._joinDetails = &CreateDetails();
    view._inviteDetails = &CreateDetails();
    popup.Add(Column(*view._card, OrvelSpacer::Create(), CreateBlock(*view.JoinButton, *view._joinDetails),
                     OrvelSpacer::Create(), CreateBlock(*view.InviteButton, *view._inviteDetails),
                     OrvelSpacer::Create(), CreateBlock(*view.RemoveButton, CreateDetails())));
    view.Refresh();
    GameContext& game = context.Game();
    ClientsManager& clients = game.ClientContext().ClientsManager();
    clients.ReceiveClientInfoEvent.Join(view, [&view](uint64_t, const ClientInfo&) { view.Refresh(); });
    clients.ClientQuitEvent.Join(view, [&view](uint64_t, const ClientInfo&) { view.Refresh(); });
    game.SocialManager().Events().UsersReceivedEvent.Join(view, [&view](const Users&) { view.Refresh(); });
    return view;
}

void FriendPopup::SetInvited(bool isInvited) {
    _isInvited = isInvited;
    Refresh();
}

void FriendPopup::Refresh() {
    GameContext& game = _context->Game();
    if (auto known = game.SocialManager().GetCachedUser(_card->User()->Uid)) _card->UpdatePlayerInfo(known);
    const User& user = *_card->User();
    const LocalizationManager& texts = game.Localization();
    bool isHere = bool(game.ClientContext().ClientsManager().GetClient(user.Uid)),
         isTutorial = game.GameParameters().GameModeConfig.IsTutorial, isOnline = user.IsOnline(game.Time().UtcNow());
    const GameStageConfig* stage =
        isOnline ? game.Databases().GameStageDB().GetGameStageConfig(user.PlayerRecord->GameStageID) : nullptr;
    JoinButton->SetText(isOnline ? "txt_friendJoin" : "txt_friendJoinOffline");
    JoinButton->SetInteractable(!isTutorial && !isHere && isOnline);
    _joinDetails->SetText(isHere       ? "txt_friendAlreadyInLake"
                          : isTutorial ? "txt_friendJoinTutorial"
                          : stage ? texts.GetString("txt_friendJoinDescOnline", {texts.GetString(stage->TitleId())})
                                  : "txt_friendJoinDescOffline");
    InviteButton->SetInteractable(!isHere && !_isInvited);
    _inviteDetails->SetText(isHere ? "txt_friendAlreadyInLake" : "txt_friendInviteDesc");
}

}
