// Turns the player's touches and keys into messages to the boat: hold left or right of the middle to move, swipe to
// cast, hold to reel, swipe again to dash. The boat's state decides which of them it accepts.
#pragma once

#include "app/session/entities/entity_messages.h"
#include "common/input_handler.h"

namespace tidewake {

class BoatInputController : public Component, public ITouchListener, public IKeyListener {
public:
    BoatInputController& Setup(GameContext& gameContext, BoatEntity& boat);
    bool IsReeling() const { return _reelingFinger && !_reelingFinger->IsFinished(); }

    int GetTouchListenerPriority() override { return 5; }
    int GetKeyListenerPriority() override { return 5; }
    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef&) override { return false; }
    bool HandleKey(const KeystrokeRef& keystroke) override;

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Task WatchCastCR(FingerRef finger);
    Task WatchDashCR(FingerRef finger);
    void LetReel(FingerRef finger); // pass null if no finger reels
    FingerRef FindNextThumb() const;
    void Cast(const Finger& finger);
    void Dash(const FingerRef& finger);
    void TickBoatMove();
    float FingerOffset() const;
    float KeyMove() const;

    GameContext* _gameContext = nullptr;
    BoatEntity* _boat = nullptr;
    Weak<InputHandler> _input;
    std::vector<KeystrokeRef> _keystrokes; // of the keys that move the boat
    std::vector<FingerRef> _fingers;
    FingerRef _reelingFinger;
    bool _wasLineOut = false;
    // These messages are sent again and again, so they are created only once.
    std::optional<EMInputBoatMove> _moveMessage;
    std::optional<EMInputReeling> _reelingMessage;
};

}
