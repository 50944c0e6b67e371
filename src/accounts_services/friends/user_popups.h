// The popups for one other player: UserPopup for somebody in this room, and FriendPopup for a friend anywhere.
#pragma once

#include "backend/user.h"
#include "model/wire_enums.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetUserCompact;
struct ClientInfo;
struct Friend;

class UserPopup : public OrvelView {
public:
    static UserPopup& Create(GameMenuContext& context, std::shared_ptr<User> user);

private:
    void ShowBoat(const ClientInfo& client);
    void RefreshUser();
    void Report();

    GameMenuContext* _context = nullptr;
    WidgetUserCompact* _userWidget = nullptr;
    OrvelButton *_toggleMuteButton = nullptr, *_toggleFriendButton = nullptr;
    OrvelWidget *_friendIcon = nullptr, *_boat = nullptr;
    uint64_t _shownClient = 0; // the client whose boat is shown
    std::string _uid;
    std::optional<bool> _isFriend; // the state that the friend button shows
};

// Asks why the player wants to report somebody. The listener of ReasonSelectedEvent has to close this popup.
class ReportUserConfirmation : public OrvelView {
public:
    static ReportUserConfirmation& Create(GameMenuContext& context, const std::string& playerName);
    Event<ReportUserReason> ReasonSelectedEvent;
};

class FriendPopup : public OrvelView {
public:
    static FriendPopup& Create(GameMenuContext& context, const Friend& shown);
    OrvelButton *JoinButton = nullptr, *InviteButton = nullptr, *RemoveButton = nullptr;
    void SetInvited(bool isInvited); // if true, the friend can't be invited again

private:
    void Refresh(); // updates the popup, since the friend may have joined or left a room

    GameMenuContext* _context = nullptr;
    WidgetUserCompact* _card = nullptr;
    OrvelLabel *_joinDetails = nullptr, *_inviteDetails = nullptr;
    bool _isInvited = false;
};

}
