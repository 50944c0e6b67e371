// Tracks the first finger that touches the game, in the game's coordinates. Other listeners still receive the touch.
#pragma once

#include "common/input_handler.h"
#include "engine/render/camera.h"

namespace tidewake {

class ClientInputMonitor : public Component, public ITouchListener {
public:
    ClientInputMonitor& Setup(InputHandler& input, Camera& gameCamera);

    // Bit n is set while mouse button n is held. A touch counts as the left button.
    uint8_t MouseButtonMask() const { return _mouseButtonMask; }
    Vec2 Position() const { return _position; } // relative to this object

    int GetTouchListenerPriority() override { return 9; }
    bool HandleFinger(const FingerRef& finger) override {
        if (!_finger) _finger = finger;
        return false;
    }
    bool HandleScroll(const FingerRef&) override { return false; }

protected:
    void OnFixedUpdate() override;
    void OnDestroy() override;

private:
    Weak<InputHandler> _input;
    Weak<Camera> _gameCamera;
    FingerRef _finger;
    uint8_t _mouseButtonMask = 0;
    Vec2 _position;
};

}
