// The list of friends, and of players in this room who could become friends. FriendsMenuController also tells the
// player why somebody could not be added or removed, even while the list is closed.
#pragma once

#include "backend/user.h"
#include "engine/event.h"
#include "ui/orvel_button.h"
#include "ui/orvel_text_field.h"
#include "ui/orvel_view.h"

namespace tidewake {

class DeepLinkGenerator;
class GameMenuContext;
class WidgetUserCompact;
struct Friend;

class FriendsMenuView : public OrvelView {
public:
    static FriendsMenuView& Create(GameMenuContext& context);
    Event<const std::shared_ptr<User>&> UserClickEvent, AddFriendClickEvent;
    OrvelButton *ShareCodeButton = nullptr, *EnterFriendCodeButton = nullptr;

private:
    void RefreshFriends();
    void AddUser(const std::shared_ptr<User>& user, bool isFriend);

    GameMenuContext* _context = nullptr;
    OrvelWidget* _list = nullptr;
    std::vector<std::pair<WidgetUserCompact*, bool>> _cards; // true for friends
};

class EnterFriendCodeView : public OrvelView {
public:
    static EnterFriendCodeView& Create(GameMenuContext& context);
    Event<const std::string&> FriendCodeEnteredEvent;

private:
    void Submit();

    OrvelTextField* _txtFriendCode = nullptr;
    OrvelLabel* _error = nullptr;
};

class FriendsMenuController : public Component {
public:
    FriendsMenuController& Setup(GameMenuContext& context);
    void ShowFriendList();

private:
    void ShareCode();
    void ShowFriend(const Friend& shown);
    void Join(const std::string& uid, OrvelView& popup);
    void ConfirmRemoval(const Friend& shown, OrvelView& popup);
    void ShowMessage(const char* title, const char* message, const std::string& uid = "");

    GameMenuContext* _context = nullptr;
    DeepLinkGenerator* _linksGenerator = nullptr;
    std::string _addFriendUrl; // created when the player first shares it, then reused
};

}
