// A list of emotes to choose from, with a button that opens the chat.
#pragma once

#include "engine/motion/tween.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class GameMenuContext;

class WidgetEmoteSelector : public OrvelWidget, public IKeyListener {
public:
    static WidgetEmoteSelector& Create(GameMenuContext& context);
    Event<uint16_t> EmoteSelectedEvent;
    Event<> ChatSelectedEvent;

    void Show();
    void Hide();
    bool IsOpen() const { return _emoteBoxPivot->IsVisible(); }
    // Handles touches on the open list, which is larger than this widget.
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleKey(const KeystrokeRef& key) override;
    int GetKeyListenerPriority() override { return 11; } // gets Escape before the button that opens the menu
    void UnregisterInput() override;

private:
    GameMenuContext* _context = nullptr;
    OrvelPivot* _emoteBoxPivot = nullptr;
    std::vector<OrvelButton*> _buttons; // the last button opens the chat
    Tween _emoteBoxTween;
};

}
