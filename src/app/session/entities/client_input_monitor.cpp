#include "app/session/entities/client_input_monitor.h"

namespace tidewake {

ClientInputMonitor& ClientInputMonitor::Setup(InputHandler& input, Camera& gameCamera) {
    _input = input;
    _gameCamera = gameCamera;
    input.RegisterTouchListener(*this);
    return *this;
}

void ClientInputMonitor::OnDestroy() {
    if (_input) _input->UnregisterTouchListener(*this);
}

void ClientInputMonitor::OnFixedUpdate() {
    if (!_finger) return;
    _mouseButtonMask = 0;
    if (_finger->IsFinished()) {
        _finger = nullptr;
        _position = {};
        return;
    }
    int button = int(_finger->Touch.Button);
    _mouseButtonMask = button < 0 ? 0 : uint8_t(1 << button);
    if (_gameCamera)
        _position = (_gameCamera->ScreenToWorld(_finger->PositionPixels()) - Object().WorldPosition()).XY();
}

}
