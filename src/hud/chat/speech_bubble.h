// The speech bubble over a fisher's head. It shows one statement at a time.
#pragma once

#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class OrvelIcon;

class SpeechBubble : public OrvelWidget {
public:
    static SpeechBubble& Create();
    void ShowText(const std::string& statement, float duration); // duration in seconds; 0: until the next statement
    void ShowIcon(OrvelWidget& icon);                            // in a cloud-shaped bubble
    void Hide();
    bool IsShowingTimedMessage() const { return bool(_timer); }
    void StayInSight(); // keeps the bubble on the screen, while its notch still points at the speaker
    Bounds Box() const; // where the bubble is on the canvas if no other text is in its way; empty if it is hidden
    OrvelPivot& Place() { return *_statementPivot; }
    Event<bool> VisibilityChangedEvent;

private:
    void Show(OrvelWidget& content, bool isCloud, Vec2 size); // size in layout units

    OrvelPivot* _statementPivot = nullptr;
    Weak<OrvelWidget> _body;
    Weak<OrvelIcon> _notch;
    TaskHandle _timer;
};

}
