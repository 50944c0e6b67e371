#include "common/finger.h"

#include "engine/render/screen.h"

namespace tidewake {

FakeTouch::FakeTouch(const DeviceTouch& touch)
    : fingerId(touch.Id)
    , position(touch.Position)
    , deltaPosition(touch.Delta)
    , tapCount(touch.TapCount)
    , phase(touch.Phase) {}

Finger::Finger(const FakeTouch& touch, double gameTime)
    : Touch(touch)
    , _startTime(gameTime)
    , _startPosition(touch.position)
    , _currentPosition(touch.position)
    , _lastPosition(touch.position) {}

float Finger::ScreenDPI() { return Screen::Dpi > 0 ? Screen::Dpi : 300; }

void Finger::UpdateFinger(const FakeTouch& touch) {
    Touch = touch;
    _lastPosition = _currentPosition;
    _currentPosition = touch.position;
    _way += touch.deltaPosition;
    _travel += touch.deltaPosition.Length() / ScreenDPI() * 2.54f;
}

bool Finger::StartedNearEdgeOfScreen() const {
    float margin = ScreenDPI() * 0.25f;
    return _startPosition.Y < margin || _startPosition.Y > float(Screen::Height) - margin;
}

}
