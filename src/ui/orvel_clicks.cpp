#include "ui/orvel_clicks.h"

#include "engine/render/screen.h"
#include "engine/scene.h"
#include "ui/orvel_button.h"

namespace tidewake {

OrvelClicks& OrvelClicks::Of(class Scene& scene) {
    if (auto* clicks = scene.Root().Get<OrvelClicks>()) return *clicks;
    return scene.Root().Add<OrvelClicks>();
}

void OrvelClicks::Remember(OrvelButton& button, Vec2 place) {
    _button = button;
    _words = button.ShownText();
    _place = place;
    _at = Scene().Time().Real;
}

bool OrvelClicks::IsRepeated(const FakeTouch& touch) const {
    constexpr double MOMENT = 0.4;         // seconds
    constexpr float FINGERS_WIDTH = 0.05f; // of the screen's height: buttons grow with it, too
    return _at >= 0 && Scene().Time().Real < _at + MOMENT &&
           (touch.position - _place).Length() < FINGERS_WIDTH * float(Screen::Height);
}

bool OrvelClicks::IsMeantFor(const OrvelButton& button, const FakeTouch& touch) const {
    return !IsRepeated(touch) || (_button.Live() == &button && _words == button.ShownText());
}

}
