#include "ui/orvel_clicks.h"

#include "engine/render/screen.h"
#include "engine/scene.h"
#include "ui/orvel_button.h"

namespace tidewake {

OrvelClicks& OrvelClicks::Of(class Scene& scene) {
    if (auto* clicks = scene.Root().Get<OrvelClicks>()) return *clicks;
    return scene.Root().Add<OrvelClicks>();
}

void OrvelClicks::Remember(Vec2 place, OrvelButton* button) {
    _button = button;
    _words = button ? button->ShownText() : "";
    _place = place;
    Start(_moment, MomentCR());
}

// While this task runs, IsRepeated() can return true. The task ends shortly after the player can see the result of the
// click, because a new screen may take long to appear.
Task OrvelClicks::MomentCR() {
    for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
    const FrameTime& time = Scene().Time();
    co_await Until{[&time, end = time.Seen + 0.4] { return time.Seen >= end; }};
}

bool OrvelClicks::IsRepeated(const FakeTouch& touch) const {
    constexpr float FINGERS_WIDTH = 0.05f; // a fraction of the screen's height, like the size of buttons
    return _moment && (touch.position - _place).Length() < FINGERS_WIDTH * float(Screen::Height);
}

bool OrvelClicks::AcceptClosingTouch(const FakeTouch& touch) {
    if (IsRepeated(touch)) return false;
    Remember(touch.position, nullptr);
    return true;
}

bool OrvelClicks::IsMeantFor(const OrvelButton& button, const FakeTouch& touch) const {
    return !IsRepeated(touch) || (_button.Live() == &button && _words == button.ShownText());
}

}
