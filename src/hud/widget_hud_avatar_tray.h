// The avatars of all players in the room, at the bottom of the screen, and a button that opens the list of friends.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_scroller.h"

#include <map>

namespace tidewake {

class GameMenuContext;
struct ClientInfo;

class WidgetHudAvatarTray : public OrvelWidget {
public:
    static WidgetHudAvatarTray& Create(GameMenuContext& context);
    Event<const ClientInfo&> ClientAvatarClickedEvent;
    OrvelButton* FriendButton = nullptr;

private:
    OrvelButton& CreateFriendButton();
    void Show(const ClientInfo& client);
    void FillButton(OrvelButton& button, const ClientInfo& client);
    void RefreshClient(const std::string& uid);

    GameMenuContext* _context = nullptr;
    OrvelScroller* _scroller = nullptr;
    std::map<std::string, OrvelButton*> _clientWidgets; // by account id
};

}
