#include "common/input_manager.h"
#include "engine/render/screen.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct TestListener : ITouchListener, IKeyListener {
    TestListener(std::string& notes, char name, int priority, bool takes = false)
        : Notes(notes)
        , Name(name)
        , Priority(priority)
        , Takes(takes) {}
    bool HandleFinger(const FingerRef& finger) override {
        Notes += Name;
        if (Takes) Held = finger;
        return Takes;
    }
    bool HandleScroll(const FingerRef&) override { return false; }
    int GetTouchListenerPriority() override { return Priority; }
    bool HandleKey(const KeystrokeRef& key) override {
        Notes += Name;
        Stroke = key;
        return Takes;
    }
    int GetKeyListenerPriority() override { return Priority; }

    std::string& Notes;
    char Name;
    int Priority;
    bool Takes;
    FingerRef Held;
    KeystrokeRef Stroke;
};

struct InputTest : testing::Test {
    InputTest() {
        DeviceInput::Reset();
        for (int i = 0; i < 3; ++i) DeviceInput::Advance();
    }
    void Frame() {
        DeviceInput::Advance();
        TestScene.RunFrame(1 / 60.0);
    }
    InputManager Manager;
    Scene TestScene;
    std::string Notes;
};

TEST_F(InputTest, AnInputHandlerDisablesHandlersOfLowerPriority) {
    auto& game = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    auto& menu = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    auto& blocking = Manager.CreateInputHandler(TestScene.Root(), 10, true);
    EXPECT_FALSE(game.IsEnabled() || menu.IsEnabled());
    blocking.SetEnabled(false);
    EXPECT_TRUE(game.IsEnabled() && menu.IsEnabled() && !blocking.IsEnabled());
}

TEST_F(InputTest, OffersATouchToListenersByPriorityUntilOneTakesIt) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener first(Notes, 'a', 10), boat(Notes, 'b', 5, true), second(Notes, 'c', 10), last(Notes, 'd', 1);
    for (TestListener* listener : {&first, &boat, &second, &last}) handler.RegisterTouchListener(*listener);
    DeviceInput::MoveTouch(77, {10, 10});
    Frame();
    EXPECT_EQ(Notes, "acb");
    DeviceInput::MoveTouch(77, {310, 10});
    Frame();
    EXPECT_EQ(boat.Held->DeltaPositionPixels(), Vec2(300, 0));
    EXPECT_NEAR(boat.Held->TravelInCM(), 2.54, 0.01);
    EXPECT_TRUE(boat.Held->StartedNearEdgeOfScreen());
    DeviceInput::EndTouch(77);
    Frame();
    EXPECT_TRUE(boat.Held->IsFinished());
}

TEST_F(InputTest, MeasuresTheFullLengthOfFingerAndMouseMovementsAtLowFrameRates) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'f', 1, true);
    handler.RegisterTouchListener(listener);
    auto moveTo = [&](float x, bool isMouse) {
        isMouse ? DeviceInput::MoveMouse({x, 10}) : DeviceInput::MoveTouch(1, {x, 10});
        DeviceInput::Advance();
        TestScene.RunFrame(1 / 20.0);
    };
    for (bool isMouse : {false, true}) {
        moveTo(10, isMouse);
        if (isMouse) DeviceInput::PressMouse(0, true);
        moveTo(10, isMouse);
        moveTo(310, isMouse);
        moveTo(310, isMouse);
        EXPECT_NEAR(listener.Held->TravelInCM(), 2.54, 0.01) << (isMouse ? "with the mouse" : "with a finger");
        DeviceInput::Reset();
        for (int i = 0; i < 3; ++i) Frame();
    }
}

// Buttons react only to the finger with id 0.
TEST_F(InputTest, ANewFingerReusesTheIdOfALiftedFinger) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'f', 1, true);
    handler.RegisterTouchListener(listener);
    for (bool isSeenDown : {true, false}) {
        SCOPED_TRACE(isSeenDown ? "The first finger is down for a frame" : "The whole tap happens between two frames");
        Notes.clear();
        DeviceInput::MoveTouch(1, {10, 10});
        if (isSeenDown) Frame();
        DeviceInput::EndTouch(1);
        DeviceInput::MoveTouch(2, {20, 10});
        DeviceInput::EndTouch(2);
        for (int i = 0; i < 2; ++i) Frame();
        EXPECT_EQ(Notes, "ff");
        EXPECT_EQ(listener.Held->Touch.fingerId, 0);
        EXPECT_EQ(listener.Held->PositionPixels().X, 20);
        for (int i = 0; i < 2; ++i) Frame();
        EXPECT_EQ(listener.Held->Touch.phase, TouchPhase::Ended);
    }
}

TEST_F(InputTest, DisablingAHandlerEndsItsTouchesClicksAndKeyPresses) {
    auto& game = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    auto& popup = Manager.CreateInputHandler(TestScene.Root(), 10, false);
    TestListener boat(Notes, 'b', 5, true);
    game.RegisterTouchListener(boat);
    game.RegisterKeyListener(boat);
    DeviceInput::MoveTouch(77, {10, 10});
    DeviceInput::PressKey(KeyCode::A, true);
    Frame();
    EXPECT_EQ(Notes, "bb");
    popup.SetEnabled(true);
    EXPECT_EQ(boat.Held->Touch.phase, TouchPhase::Canceled);
    EXPECT_EQ(boat.Stroke->State, KeyState::released);

    // Keys that are still held when the popup closes are ignored. So is a click that began just before the popup
    // opened.
    DeviceInput::EndTouch(77);
    popup.SetEnabled(false);
    for (int i = 0; i < 3; ++i) Frame();
    DeviceInput::PressMouse(0, true);
    Frame();
    popup.SetEnabled(true);
    DeviceInput::PressMouse(0, false);
    for (int i = 0; i < 3; ++i) Frame();
    popup.SetEnabled(false);
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(Notes, "bb");
    DeviceInput::PressKey(KeyCode::A, false);
}

TEST_F(InputTest, OneKeyPressClosesOnlyOnePopup) {
    struct Popup : TestListener {
        using TestListener::TestListener;
        bool HandleKey(const KeystrokeRef& key) override {
            Handler->SetEnabled(false);
            return TestListener::HandleKey(key);
        }
        InputHandler* Handler = nullptr;
    };
    Popup upper(Notes, 'u', 1, true), lower(Notes, 'l', 1, true);
    upper.Handler = &Manager.CreateInputHandler(TestScene.Root(), 10, true); // receives the key first
    lower.Handler = &Manager.CreateInputHandler(TestScene.Root(), 5, true);
    for (Popup* popup : {&upper, &lower}) popup->Handler->RegisterListenerToKey(*popup, KeyCode::Escape);
    for (const char* closed : {"u", "ul"}) {
        DeviceInput::PressKey(KeyCode::Escape, true);
        Frame();
        EXPECT_EQ(Notes, closed);
        DeviceInput::PressKey(KeyCode::Escape, false);
        Frame();
    }
}

TEST_F(InputTest, MouseClicksArriveAsTouchesOneFrameLater) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'm', 1, true);
    handler.RegisterTouchListener(listener);
    DeviceInput::MoveMouse({5, 5});
    DeviceInput::PressMouse(1, true);
    Frame();
    EXPECT_EQ(Notes, "");
    DeviceInput::PressMouse(1, false);
    Frame();
    EXPECT_EQ(Notes, "m");
    EXPECT_EQ(listener.Held->Touch.Button, MouseButton::Right);
    Frame();
    EXPECT_EQ(listener.Held->Touch.phase, TouchPhase::Ended);
    DeviceInput::PressMouse(0, true);
    Frame();
    Frame();
    EXPECT_EQ(Notes, "mm");
    EXPECT_EQ(listener.Held->Touch.Button, MouseButton::Left);
    DeviceInput::PressMouse(0, false);
}

TEST_F(InputTest, MeasuresTheFullLengthOfAQuickMouseSwipe) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'm', 1, true);
    handler.RegisterTouchListener(listener);
    for (int frames : {0, 1}) {
        listener.Held = nullptr;
        DeviceInput::MoveMouse({10, 10});
        DeviceInput::PressMouse(0, true);
        for (int i = 0; i < frames; ++i) Frame();
        DeviceInput::MoveMouse({310, 10});
        DeviceInput::PressMouse(0, false);
        DeviceInput::MoveMouse({900, 10});
        float travel = 0; // centimetres, while the button was down
        for (int i = 0; i < 6; ++i) {
            Frame();
            if (listener.Held && !listener.Held->IsFinished()) travel = listener.Held->TravelInCM();
        }
        EXPECT_NEAR(travel, 2.54, 0.01);
        EXPECT_EQ(listener.Held->PositionPixels().X, 310);
    }
}

TEST_F(InputTest, AKeyPressedAndReleasedInOneFrameDoesNotStick) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'k', 1, true);
    handler.RegisterListenerToKey(listener, KeyCode::A);
    DeviceInput::PressKey(KeyCode::A, true);
    DeviceInput::PressKey(KeyCode::A, false);
    DeviceInput::PressKey(KeyCode::D, true);
    Frame();
    EXPECT_EQ(Notes, "k");
    Frame();
    EXPECT_EQ(listener.Stroke->State, KeyState::released);
}

TEST_F(InputTest, TouchesEndWithoutAClickWhenTheWindowLosesFocus) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'm', 1, true);
    handler.RegisterTouchListener(listener);
    for (bool isMouse : {false, true}) {
        SCOPED_TRACE(isMouse ? "with the mouse" : "with a finger");
        isMouse ? DeviceInput::PressMouse(0, true) : DeviceInput::MoveTouch(1, {5, 5});
        for (int i = 0; i < 3; ++i) Frame();
        ASSERT_FALSE(listener.Held->IsFinished());
        DeviceInput::Reset();
        for (int i = 0; i < 3; ++i) {
            Frame();
            EXPECT_NE(listener.Held->Touch.phase, TouchPhase::Ended);
        }
        EXPECT_TRUE(listener.Held->IsFinished());
    }
}

TEST_F(InputTest, PressingAMouseButtonCancelsTouches) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'f', 1, true);
    handler.RegisterTouchListener(listener);
    DeviceInput::MoveTouch(1, {5, 5});
    Frame();
    FingerRef finger = listener.Held;
    DeviceInput::PressMouse(0, true);
    for (int i = 0; i < 2; ++i) Frame();
    EXPECT_EQ(finger->Touch.phase, TouchPhase::Canceled);
    EXPECT_NE(listener.Held, finger); // the listener now follows the mouse
    EXPECT_FALSE(listener.Held->IsFinished());
}

TEST_F(InputTest, TurningThePhoneDoesNotCountAsFingerMovement) {
    auto& handler = Manager.CreateInputHandler(TestScene.Root(), 1, true);
    TestListener listener(Notes, 'f', 1, true);
    handler.RegisterTouchListener(listener);
    DeviceInput::MoveTouch(1, {100, 200});
    for (int i = 0; i < 2; ++i) Frame();
    std::swap(Screen::Width, Screen::Height);
    DeviceInput::MoveTouch(1, {700, 100});
    Frame();
    EXPECT_EQ(listener.Held->PositionPixels(), Vec2(700, 100));
    EXPECT_EQ(listener.Held->TravelInCM(), 0);
    DeviceInput::MoveTouch(1, {700, 90});
    Frame();
    EXPECT_EQ(listener.Held->DeltaPositionPixels(), Vec2(0, -10));
    std::swap(Screen::Width, Screen::Height);
}

}
}
