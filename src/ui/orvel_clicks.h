#pragma once

#include "common/finger.h"
#include "engine/component.h"

namespace tidewake {

class OrvelButton;

// A second touch is for what the finger saw. For a moment after a click its place belongs to that button, as long as it
// says the same: nobody has read yet what came to lie there since, nor a new price.
class OrvelClicks : public Component {
public:
    static OrvelClicks& Of(class Scene& scene); // a finger may go from one canvas to another

    void Remember(Vec2 place, OrvelButton* button); // pixels; none for a touch that closed what it was beside
    bool IsRepeated(const FakeTouch& touch) const;  // it begins right after the latest click, and there
    bool MayClose(const FakeTouch& touch);          // what it is beside; the next one there then closes nothing more
    bool IsMeantFor(const OrvelButton& button, const FakeTouch& touch) const;

private:
    Task MomentCR();

    Weak<OrvelButton> _button;
    std::string _words; // that were on it
    Vec2 _place;
    TaskHandle _moment; // runs while the place belongs to it
};

}
