#include "fishing/boat/boat_input_controller.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "fishing/boat/boat_entity.h"
#include "hud/menu/game_menu_context.h"
#include "tutorial/tutorial_gates.h"

namespace tidewake {

namespace {

constexpr KeyCode MOVE_KEYS[] = {KeyCode::Left, KeyCode::Right, KeyCode::A, KeyCode::D};
constexpr float SWIPE = 1; // centimetres that a finger must travel to make a swipe

// Returns how far the finger moves in a fixed step. A slow frame lasts longer than one.
float PixelsPerStep(const Finger& finger, const FrameTime& time) {
    return finger.VelocityPixelsPerSecond().Length() * (time.FixedStep / std::max(time.FixedStep, time.SeenStep));
}
float CentimetresPerStep(const Finger& finger, const FrameTime& time) {
    return PixelsPerStep(finger, time) * 2.54f / Finger::ScreenDPI();
}

}

BoatInputController& BoatInputController::Setup(GameContext& gameContext, BoatEntity& boat) {
    _gameContext = &gameContext;
    _boat = &boat;
    _input = gameContext.InputHandler();
    _input->RegisterTouchListener(*this);
    for (KeyCode key : MOVE_KEYS) _input->RegisterListenerToKey(*this, key);
    _moveMessage.emplace(boat, 0);
    _reelingMessage.emplace(boat, false);
    return *this;
}

void BoatInputController::OnDestroy() {
    if (!_input) return;
    for (KeyCode key : MOVE_KEYS) _input->UnregisterListenerFromKey(*this, key);
    _input->UnregisterTouchListener(*this);
}

bool BoatInputController::HandleFinger(const FingerRef& finger) {
    if (_gameContext->GameMenuContext().IsSeaCovered()) return false;
    // If several games share the screen, the finger may have touched another game.
    if (!_gameContext->GameCamera().IsMouseInCameraLimits(finger->PositionPixels())) return false;
    if (!IsReeling() && _gameContext->TutorialGates().AllowReeling()) LetReel(finger);
    _fingers.push_back(finger);
    if (!finger->StartedNearEdgeOfScreen()) Start(WatchCastCR(finger));
    Start(WatchDashCR(finger));
    return true;
}

void BoatInputController::LetReel(FingerRef finger) {
    _reelingFinger = std::move(finger);
    // LetReel is called only while no finger reels. The finger that cast usually counts as the reeling finger until it
    // is lifted, so it has been lifted by now.
    _boat->IsSwiping = false;
}

bool BoatInputController::HandleKey(const KeystrokeRef& keystroke) {
    if (_gameContext->GameMenuContext().IsSeaCovered() || !_gameContext->IsMouseInWorldLimits()) return false;
    _keystrokes.push_back(keystroke);
    return true;
}

// Casts if the finger swipes within half a second of touching the screen. A later swipe can still make the hook dash,
// see WatchDashCR.
Task BoatInputController::WatchCastCR(FingerRef finger) {
    constexpr float LONGEST = 0.5f; // maximum number of seconds from the touch to the swipe
    while (!finger->IsFinished() && finger->Duration(Scene().Time().Game) < LONGEST) {
        if (finger->TravelInCM() > SWIPE) {
            // A menu may have opened over the sea since the touch began.
            if (!_gameContext->GameMenuContext().IsSeaCovered()) Cast(*finger);
            co_return;
        }
        co_await NextFrame();
    }
}

Task BoatInputController::WatchDashCR(FingerRef finger) {
    while (!finger->IsFinished()) {
        if (finger->TravelInCM() > SWIPE) {
            Dash(finger);
            co_return;
        }
        co_await NextFrame();
    }
}

void BoatInputController::Cast(const Finger& finger) {
    constexpr float FULL = 2.5f; // centimetres per fixed step; a swipe at this speed or faster casts the farthest
    Vec2 direction = finger.Touch.deltaPosition.Normalized();
    if (!_boat->IsLineOut()) _boat->IsSwiping = true;
    _gameContext->EntityManager().Send(
        EMInputCast(*_boat, direction, std::min(1.f, CentimetresPerStep(finger, Scene().Time()) / FULL)));
}

void BoatInputController::Dash(const FingerRef& finger) {
    constexpr float FULL = 1.5f;
    if (IsReeling() && finger != _reelingFinger) return;
    Vec2 direction = finger->DeltaPositionPixels().Normalized();
    _gameContext->EntityManager().Send(
        EMInputDash(*_boat, direction, std::min(1.f, CentimetresPerStep(*finger, Scene().Time()) / FULL)));
}

void BoatInputController::OnUpdate() {
    std::erase_if(_fingers, [](const FingerRef& finger) { return finger->IsFinished(); });
    std::erase_if(_keystrokes, [](const KeystrokeRef& key) { return key->State == KeyState::released; });
    if (std::exchange(_wasLineOut, _boat->IsLineOut()) && !_wasLineOut)
        // The line has come in or broken. The finger that reeled may still be down, but must not steer the boat.
        std::erase(_fingers, _reelingFinger);
    TickBoatMove();
    // If the tutorial forbids reeling, forget the reeling finger. To reel later, the player must touch the screen
    // again.
    if (!_gameContext->TutorialGates().AllowReeling()) _reelingFinger = nullptr;
    if (!IsReeling()) LetReel(_reelingFinger && _boat->IsLineOut() ? FindNextThumb() : nullptr);
    _reelingMessage->IsReeling = IsReeling();
    _gameContext->EntityManager().Send(*_reelingMessage);
}

// Lets the player reel with alternating thumbs: after the reeling thumb is lifted, returns the finger that touched the
// screen last, if that was at most OVERLAP seconds ago. A palm that has rested on the screen for longer doesn't count.
FingerRef BoatInputController::FindNextThumb() const {
    constexpr float OVERLAP = 0.5f; // maximum number of seconds since the next thumb touched the screen
    bool isNew = !_fingers.empty() && _fingers.back()->Duration(Scene().Time().Game) < OVERLAP;
    return isNew ? _fingers.back() : nullptr;
}

void BoatInputController::TickBoatMove() {
    if (!_gameContext->TutorialGates().AllowBoatMove()) return;
    _moveMessage->MoveDirection = FingerOffset() + KeyMove();
    if (_moveMessage->MoveDirection != 0) _gameContext->EntityManager().Send(*_moveMessage);
}

float BoatInputController::FingerOffset() const {
    constexpr float STILL = 10; // pixels per fixed step; a finger that moves faster doesn't steer the boat
    Camera& camera = _gameContext->GameCamera().Camera();
    float offset = 0;
    for (const FingerRef& finger : _fingers)
        if (PixelsPerStep(*finger, Scene().Time()) < STILL)
            offset += camera.ScreenToWorld(finger->PositionPixels()).X < camera.Object().WorldPosition().X ? -1 : 1;
    return offset;
}

float BoatInputController::KeyMove() const {
    float move = 0;
    for (const KeystrokeRef& key : _keystrokes) move += key->Code == KeyCode::A || key->Code == KeyCode::Left ? -1 : 1;
    return move;
}

}
