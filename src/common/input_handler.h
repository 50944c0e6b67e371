// Touch, mouse and key input for one consumer: a canvas, or the game.
#pragma once

#include "common/finger.h"
#include "engine/component.h"

namespace tidewake {

class InputManager;

class ITouchListener {
public:
    virtual ~ITouchListener() = default;
    virtual bool HandleFinger(const FingerRef& finger) = 0; // returns true to take the finger
    virtual bool HandleScroll(const FingerRef& finger) = 0; // the mouse wheel has turned; returns true to use it
    virtual int GetTouchListenerPriority() = 0;
};

class IKeyListener {
public:
    virtual ~IKeyListener() = default;
    virtual bool HandleKey(const KeystrokeRef& key) = 0; // returns true to take the key press
    virtual int GetKeyListenerPriority() = 0;
};

// Turns touches, or the mouse if there are none, into fingers. Offers each new finger and key press to its listeners,
// those with the highest priority first, until one takes it. When a handler is disabled, its fingers and key presses
// end at once, so that they don't go on steering the boat behind a popup.
class InputHandler : public Component {
public:
    static constexpr int MaxFingers = 4;

    InputHandler& Setup(InputManager* manager); // without a manager (null), the handler is always active

    void SetEnabled(bool enable);
    // Ignores new touches for this many seconds. Call it when the screen has just changed: a tap may still be meant for
    // what was there before.
    void IgnoreTouches(float seconds = 0.4f);

    void RegisterTouchListener(ITouchListener& listener);
    void UnregisterTouchListener(ITouchListener& listener);
    void RegisterListenerToKey(IKeyListener& listener, KeyCode key);
    void UnregisterListenerFromKey(IKeyListener& listener, KeyCode key);
    // Registers a listener for all keys. It comes before listeners for a single key that have the same priority,
    // because it may be a text field in which the player types.
    void RegisterKeyListener(IKeyListener& listener);
    void UnregisterKeyListener(IKeyListener& listener);

    // True if this handler gets the key presses. If a development run shows several games at once, only the game under
    // the mouse gets them.
    bool HasKeys() const;
    static bool IsTouching();
    static float GetScrollValue() { return DeviceInput::Scroll(); }

protected:
    void OnUpdate() override;
    void OnEnabledChanged(bool on) override;
    void OnDestroy() override;

private:
    friend class InputManager;

    template<class Kind> struct Entry {
        Kind* Listener;
        int Priority;
        KeyCode Key = KeyCode::None; // None stands for all keys
    };

    void UpdateFingers();
    void Offer(bool (ITouchListener::*handle)(const FingerRef&), const FingerRef& finger);
    void UpdateMouse();
    void UpdateWheel();
    void UpdateKeys();

    std::array<FingerRef, MaxFingers> _fingers; // by touch id
    std::vector<KeystrokeRef> _keystrokes;      // of the keys that are held
    FakeTouch _mouseTouch;
    uint64_t _wokeIn = 0;                               // the frame in which this handler was last enabled
    std::vector<Entry<ITouchListener>> _touchListeners; // highest priority first
    std::vector<Entry<IKeyListener>> _keyListeners;
    InputManager* _manager = nullptr;
    double _ignoresTouchesUntil = 0;
};

}
