// What a fisher says, over the fisher's head: one statement at a time.
#pragma once

#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

class OrvelIcon;

class SpeechBubble : public OrvelWidget {
public:
    static SpeechBubble& Create();
    void ShowText(const std::string& statement, float duration); // seconds; 0: until something else is said
    void ShowIcon(OrvelWidget& icon);                            // in a cloud
    void Hide();
    bool IsShowingTimedMessage() const { return bool(_timer); }
    void StayInSight(); // but for the notch, which stays over the speaker
    Bounds Box() const; // on the canvas, as long as nothing is in its way; empty while nothing is said
    OrvelPivot& Place() { return *_statementPivot; }
    Event<bool> VisibilityChangedEvent;

private:
    void Show(OrvelWidget& content, bool isCloud, Vec2 size); // in layout units

    OrvelPivot* _statementPivot = nullptr;
    Weak<OrvelWidget> _body;
    Weak<OrvelIcon> _notch;
    TaskHandle _timer;
};

}
