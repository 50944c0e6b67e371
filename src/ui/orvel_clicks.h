#pragma once

#include "common/finger.h"
#include "engine/component.h"

namespace tidewake {

class OrvelButton;

// Protects players from double taps. For a moment after a click, a touch at the same place can press only the button
// that was clicked, and only if the button's text hasn't changed. If another button or price has appeared there, the
// player can't have read it yet.
class OrvelClicks : public Component {
public:
    // Returns the only instance in the scene. All canvases share it, because the second tap of a double tap may hit
    // another canvas.
    static OrvelClicks& Of(class Scene& scene);

    void Remember(Vec2 place, OrvelButton* button); // place in pixels; button: null if the touch closed a popup
    bool IsRepeated(const FakeTouch& touch) const;  // true just after the latest click, at the same place
    // True if this touch, which is outside a popup, may close the popup. In this case, also remembers the touch, so
    // that the second tap of a double tap doesn't close another popup.
    bool AcceptClosingTouch(const FakeTouch& touch);
    bool IsMeantFor(const OrvelButton& button, const FakeTouch& touch) const;

private:
    Task MomentCR();

    Weak<OrvelButton> _button;
    std::string _words; // the button's text when it was clicked
    Vec2 _place;
    TaskHandle _moment; // runs as long as IsRepeated() can return true
};

}
