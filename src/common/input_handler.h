// The input of one consumer: a canvas, or the game.
#pragma once

#include "common/finger.h"
#include "engine/component.h"

namespace tidewake {

class InputManager;

class ITouchListener {
public:
    virtual ~ITouchListener() = default;
    virtual bool HandleFinger(const FingerRef& finger) = 0; // true takes the finger
    virtual bool HandleScroll(const FingerRef& finger) = 0; // one frame of the mouse wheel
    virtual int GetTouchListenerPriority() = 0;
};

class IKeyListener {
public:
    virtual ~IKeyListener() = default;
    virtual bool HandleKey(const KeystrokeRef& key) = 0; // true consumes the press
    virtual int GetKeyListenerPriority() = 0;
};

// Turns touches, or the mouse where there are none, into fingers, and offers each new finger and key press to its
// listeners, the highest priority first, until one takes it. Whatever silences a handler ends its fingers and keys at
// that moment: nobody goes on steering below a popup.
class InputHandler : public Component {
public:
    static constexpr int MaxFingers = 4;

    InputHandler& Setup(InputManager* manager); // without a manager it is always active

    void SetEnabled(bool enable);
    // Meanwhile nobody is offered a new finger: it may be on its way to what stood there before.
    void Rest(float seconds = 0.4f);

    void RegisterTouchListener(ITouchListener& listener);
    void UnregisterTouchListener(ITouchListener& listener);
    void RegisterListenerToKey(IKeyListener& listener, KeyCode key);
    void UnregisterListenerFromKey(IKeyListener& listener, KeyCode key);
    void RegisterKeyListener(IKeyListener& listener); // to every key, before equals that wait for one: it may type
    void UnregisterKeyListener(IKeyListener& listener);

    bool HasKeys() const; // of several clients on one screen, the one below the mouse
    static bool IsTouching();
    static float GetScrollValue() { return DeviceInput::Scroll(); }

protected:
    void OnUpdate() override;
    void OnSwitched(bool on) override;
    void OnDestroy() override;

private:
    friend class InputManager;

    template<class Kind> struct Entry {
        Kind* Listener;
        int Priority;
        KeyCode Key = KeyCode::None; // none: every key
    };

    void UpdateFingers();
    void Offer(bool (ITouchListener::*handle)(const FingerRef&), const FingerRef& finger);
    void UpdateMouse();
    void UpdateWheel();
    void UpdateKeys();

    std::array<FingerRef, MaxFingers> _fingers; // by touch id
    std::vector<KeystrokeRef> _keystrokes;      // of the keys that are held
    FakeTouch _mouseTouch;
    uint64_t _wokeIn = 0;                               // frame
    std::vector<Entry<ITouchListener>> _touchListeners; // highest priority first
    std::vector<Entry<IKeyListener>> _keyListeners;
    InputManager* _manager = nullptr;
    double _restsUntil = 0;
};

}
