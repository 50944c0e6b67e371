// News of the room, in short lines that rise and fade: chat messages, notable catches, new leaders of a tournament, and
// new friends.
#pragma once

#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

#include <deque>

namespace tidewake {

class EntityMessage;
class GameMenuContext;

class WidgetCommChannel : public OrvelWidget {
public:
    static WidgetCommChannel& Create(GameMenuContext& context);
    void AddMessage(std::string line); // line must be translated and formatted already

private:
    Task ShowCR();
    void OnEntityMessage(const EntityMessage& message);
    // Returns the name in a colour that tells whether uid is this player, a friend or somebody else.
    std::string FormatName(const std::string& uid, const std::string& name) const;

    GameMenuContext* _context = nullptr;
    std::deque<std::string> _messages;
    OrvelPivot* _contentPivot = nullptr; // moves up with each new line
    OrvelLayout* _lines = nullptr;
    TaskHandle _showing;
};

}
