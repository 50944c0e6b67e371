// The chat window: the messages of this room, and a text field for a new one. Only VIPs may write.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_text_field.h"

namespace tidewake {

class GameMenuContext;

class WidgetChatGameOverlay : public OrvelWidget {
public:
    static WidgetChatGameOverlay& Create(GameMenuContext& context);
    Event<bool> ChatVisibilityChangedEvent;

protected:
    void ApplyVisibility(bool visible) override;

private:
    OrvelWidget& CreateLog();
    void AddLine(const std::string& name, const std::string& text);
    void Post(const std::string& text);
    void UpdateLockState();

    GameMenuContext* _context = nullptr;
    OrvelWidget* _log = nullptr;
    OrvelScroller* _scroller = nullptr;
    OrvelTextField* _input = nullptr;
    OrvelWidget *_inputRow = nullptr, *_lockedWidget = nullptr, *_lockedLabel = nullptr;
    OrvelButton* _outsideButton = nullptr;
    bool _isShown = false;
};

}
