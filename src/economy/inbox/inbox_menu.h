// The menu with the player's messages. Opening a message gives the player its reward.
#pragma once

#include "backend/mailbox_api.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class GameMenuContext;

class InboxMenuView : public OrvelView {
public:
    static void Show(GameMenuContext& context);

private:
    void RefreshMessages(const std::vector<InboxMessage>& messages); // reuses the rows of known messages
    OrvelWidget& CreateMessage(const InboxMessage& message);

    GameMenuContext* _context = nullptr;
    OrvelScroller* _scroller = nullptr;
    OrvelWidget *_loadingWidget = nullptr, *_noMessagesLabel = nullptr;
    std::map<std::string, OrvelWidget*> _messages; // by id
};

}
