// A card that shows another player: face, level, name, and when and where that player was last online.
#pragma once

#include "backend/user.h"
#include "ui/orvel_button.h"

namespace tidewake {

class GameMenuContext;

class WidgetUserCompact : public OrvelButton {
public:
    static WidgetUserCompact& Create(StyleRef style, GameMenuContext& context, std::shared_ptr<User> user,
                                     bool showsLocation = false);
    void UpdatePlayerInfo(std::shared_ptr<User> user);
    const std::shared_ptr<User>& User() const { return _user; }

private:
    GameMenuContext* _context = nullptr;
    std::shared_ptr<class User> _user;
    bool _showsLocation = false;
};

}
