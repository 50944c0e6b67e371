#include "common/input_handler.h"

#include "common/input_manager.h"
#include "engine/log.h"
#include "engine/render/screen.h"
#include "engine/scene.h"

namespace tidewake {

namespace {

// Inserts the entry behind all others that have the same or a higher priority.
template<class Entry> void InsertByPriority(std::vector<Entry>& entries, Entry entry) {
    auto place =
        std::find_if(entries.begin(), entries.end(), [&](auto& other) { return other.Priority < entry.Priority; });
    entries.insert(place, entry);
}

template<class Entry, class Matches> void RemoveFirst(std::vector<Entry>& entries, Matches matches) {
    auto place = std::find_if(entries.begin(), entries.end(), matches);
    if (place != entries.end()) entries.erase(place);
}

}

InputHandler& InputHandler::Setup(InputManager* manager) {
    if (!manager) LogWarning("Creating an InputHandler with a null manager");
    _manager = manager;
    return *this;
}

void InputHandler::SetEnabled(bool enable) {
    if (_manager) _manager->SetHandlerEnabled(*this, enable);
}

void InputHandler::IgnoreTouches(float seconds) {
    _ignoresTouchesUntil = std::max(_ignoresTouchesUntil, Scene().Time().Seen + seconds);
}

void InputHandler::RegisterTouchListener(ITouchListener& listener) {
    InsertByPriority(_touchListeners, {&listener, listener.GetTouchListenerPriority()});
}

void InputHandler::UnregisterTouchListener(ITouchListener& listener) {
    RemoveFirst(_touchListeners, [&](auto& entry) { return entry.Listener == &listener; });
}

void InputHandler::RegisterListenerToKey(IKeyListener& listener, KeyCode key) {
    InsertByPriority(_keyListeners, {&listener, listener.GetKeyListenerPriority(), key});
}

void InputHandler::UnregisterListenerFromKey(IKeyListener& listener, KeyCode key) {
    RemoveFirst(_keyListeners, [&](auto& entry) { return entry.Listener == &listener && entry.Key == key; });
}

void InputHandler::RegisterKeyListener(IKeyListener& listener) {
    int priority = listener.GetKeyListenerPriority();
    auto place = std::ranges::find_if(_keyListeners, [&](auto& other) { return other.Priority <= priority; });
    _keyListeners.insert(place, {&listener, priority});
}
void InputHandler::UnregisterKeyListener(IKeyListener& listener) { UnregisterListenerFromKey(listener, KeyCode::None); }

bool InputHandler::HasKeys() const { return IsEnabled() && (!_manager || _manager->IsBelowMouse()); }

bool InputHandler::IsTouching() { return !DeviceInput::Touches().empty() || DeviceInput::MouseIsHeld(0); }

void InputHandler::OnUpdate() {
    // In the frame in which this handler is enabled, it ignores the input that has just closed the layer above.
    // Otherwise, one press of Escape would close two popups.
    if (_wokeIn == Scene().Time().Frame) return;
    UpdateFingers();
    if (IsEnabled()) UpdateMouse(); // a listener may have disabled this handler
    if (IsEnabled()) UpdateWheel();
    if (IsEnabled()) UpdateKeys();
}

void InputHandler::OnEnabledChanged(bool on) {
    if (on) {
        _wokeIn = Scene().Time().Frame;
        return;
    }
    for (auto& finger : _fingers)
        if (finger) finger->Cancel();
    for (auto& stroke : _keystrokes) stroke->UpdateState(true);
    _keystrokes.clear();
    _mouseTouch = {};
}

void InputHandler::OnDestroy() {
    if (_manager) _manager->RemoveInputHandler(*this);
}

void InputHandler::UpdateFingers() {
    std::vector<FakeTouch> touches;
    for (const DeviceTouch& touch : DeviceInput::Touches()) touches.emplace_back(touch);
    if (touches.empty() && _mouseTouch.phase != TouchPhase::Canceled) touches.push_back(_mouseTouch);

    std::array<bool, MaxFingers> seen{};
    for (const FakeTouch& touch : touches) {
        if (!IsEnabled()) return;
        if (touch.fingerId >= MaxFingers) continue;
        auto slot = size_t(touch.fingerId);
        seen[slot] = true;
        if (_fingers[slot] && !_fingers[slot]->IsFinished()) {
            _fingers[slot]->UpdateFinger(touch);
        } else if (touch.phase == TouchPhase::Began) {
            auto finger = _fingers[slot] = std::make_shared<Finger>(touch, Scene().Time().Game);
            if (Scene().Time().Seen >= _ignoresTouchesUntil) Offer(&ITouchListener::HandleFinger, finger);
        }
    }
    for (size_t slot = 0; slot < seen.size(); ++slot)
        if (!seen[slot] && _fingers[slot]) {
            // If the end of a touch was never reported, cancel the finger, so that the listener that holds it notices.
            if (!_fingers[slot]->IsFinished()) _fingers[slot]->Cancel();
            _fingers[slot].reset();
        }
}

// Offers the finger to one listener after another, until one takes it. A listener may unregister itself or others. So
// this loops over a copy of the list, and skips listeners that are no longer registered.
void InputHandler::Offer(bool (ITouchListener::*handle)(const FingerRef&), const FingerRef& finger) {
    for (auto& entry : std::vector(_touchListeners))
        if (std::any_of(_touchListeners.begin(), _touchListeners.end(),
                        [&](auto& other) { return other.Listener == entry.Listener; }) &&
            (entry.Listener->*handle)(finger))
            break;
}

// Turns the mouse into a touch. UpdateFingers offers this touch to the listeners in the next frame.
void InputHandler::UpdateMouse() {
    FakeTouch next;
    next.fingerId = 0;
    next.position = DeviceInput::MousePosition();
    next.deltaPosition = next.position - _mouseTouch.position;
    bool moved = next.deltaPosition != Vec2{};
    next.Button = _mouseTouch.phase == TouchPhase::Canceled ? MouseButton::None : _mouseTouch.Button;
    for (int button = 0; button < 3 && next.Button == MouseButton::None; ++button)
        if (DeviceInput::MouseWentDown(button)) next.Button = MouseButton(button);

    auto button = int(next.Button);
    if (next.Button == MouseButton::None) {
        next.phase = TouchPhase::Canceled;
    } else if (DeviceInput::MouseWentDown(button)) {
        next.phase = TouchPhase::Began;
    } else if (DeviceInput::MouseIsHeld(button)) {
        next.phase = moved ? TouchPhase::Moved : TouchPhase::Stationary;
    } else if (_mouseTouch.phase == TouchPhase::Ended || DeviceInput::MouseIsLost()) {
        next.phase = TouchPhase::Canceled;
        next.Button = MouseButton::None;
    } else {
        next.phase = TouchPhase::Ended;
    }
    _mouseTouch = next;
}

// Reports the mouse wheel as a finger that drags what is under the mouse.
void InputHandler::UpdateWheel() {
    constexpr float STEP = 0.1f; // share of the screen's height, per step of the wheel
    if (!GetScrollValue()) return;
    FakeTouch touch;
    touch.position = DeviceInput::MousePosition();
    touch.deltaPosition.Y = -GetScrollValue() * STEP * float(Screen::Height);
    touch.phase = TouchPhase::Moved;
    Offer(&ITouchListener::HandleScroll, std::make_shared<Finger>(touch, Scene().Time().Game));
}

void InputHandler::UpdateKeys() {
    std::erase_if(_keystrokes, [](const KeystrokeRef& stroke) {
        stroke->UpdateState(DeviceInput::WentUp(stroke->Code) || !DeviceInput::IsHeld(stroke->Code));
        return stroke->State == KeyState::released;
    });
    for (KeyCode key : DeviceInput::KeysWentDown()) {
        if (!HasKeys()) return;
        auto stroke = _keystrokes.emplace_back(std::make_shared<Keystroke>(key));
        for (auto& entry : std::vector(_keyListeners))
            if ((entry.Key == key || entry.Key == KeyCode::None) &&
                std::any_of(_keyListeners.begin(), _keyListeners.end(),
                            [&](auto& other) { return other.Listener == entry.Listener; }) &&
                entry.Listener->HandleKey(stroke))
                break;
    }
}

}
