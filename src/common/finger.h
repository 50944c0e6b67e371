// A Finger represents one touch from its beginning to its end, and a Keystroke one key press. The InputHandler updates
// these objects every frame. A listener that takes one keeps a reference, and follows it to its end.
#pragma once

#include "engine/device/device_input.h"

namespace tidewake {

enum class MouseButton : int8_t { None = -1, Left = 0, Right = 1, Middle = 2 };

// A touch of the screen, or the mouse treated as one.
struct FakeTouch {
    int fingerId = -1;
    Vec2 position; // pixels from the lower left corner
    Vec2 deltaPosition;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Canceled;
    MouseButton Button = MouseButton::Left;

    FakeTouch() = default; // an invalid touch: no finger, canceled
    explicit FakeTouch(const DeviceTouch& touch);
    void SetPhase(TouchPhase next) { phase = next; }
};

class Finger {
public:
    Finger(const FakeTouch& touch, double gameTime);

    FakeTouch Touch;

    float Duration(double gameTime) const { return float(gameTime - _startTime); }
    float TravelInCM() const { return _travel; }
    Vec2 PositionPixels() const { return Touch.position; }
    Vec2 DeltaPositionPixels() const { return _way; }
    // Despite its name, this is the distance between the last two updates, not divided by time.
    Vec2 VelocityPixelsPerSecond() const { return _currentPosition - _lastPosition; }
    bool IsFinished() const { return Touch.phase == TouchPhase::Ended || Touch.phase == TouchPhase::Canceled; }
    void Cancel() { Touch.phase = TouchPhase::Canceled; }
    bool StartedNearEdgeOfScreen() const; // within a quarter inch of the upper or lower edge

    void UpdateFinger(const FakeTouch& touch);
    static float ScreenDPI();

private:
    double _startTime; // in game time
    float _travel = 0; // length of the finger's path since the touch began, in centimetres
    Vec2 _way;         // sum of the finger's movements, in pixels; turning the device doesn't change it
    Vec2 _startPosition, _currentPosition, _lastPosition;
};

enum class KeyState : uint8_t { pressed, hold, released };

class Keystroke {
public:
    explicit Keystroke(KeyCode code) : Code(code) {}
    void UpdateState(bool isKeyUp) { State = isKeyUp ? KeyState::released : KeyState::hold; }

    KeyCode Code;
    KeyState State = KeyState::pressed;
};

using FingerRef = std::shared_ptr<Finger>;
using KeystrokeRef = std::shared_ptr<Keystroke>;

}
