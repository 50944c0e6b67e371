#include "common/input_manager.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct Taker : ITouchListener, IKeyListener {
    Taker(std::string& notes, char name, int priority, bool takes = false)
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
        for (int i = 0; i < 3; ++i) DeviceInput::Advance(0.02f);
    }
    void Frame() {
        DeviceInput::Advance(1 / 60.f);
        Stage.RunFrame(1 / 60.0);
    }
    InputManager Manager;
    Scene Stage;
    std::string Notes;
};

TEST_F(InputTest, OnlyTheHighestEnabledPriorityIsActive) {
    auto& game = Manager.CreateInputHandler(Stage.Root(), 1, true);
    auto& menu = Manager.CreateInputHandler(Stage.Root(), 1, true);
    auto& blocking = Manager.CreateInputHandler(Stage.Root(), 10, true);
    EXPECT_FALSE(game.IsEnabled() || menu.IsEnabled());
    blocking.SetEnabled(false);
    EXPECT_TRUE(game.IsEnabled() && menu.IsEnabled() && !blocking.IsEnabled());
}

TEST_F(InputTest, AFingerIsOfferedByPriorityUntilTakenAndThenFollowed) {
    auto& handler = Manager.CreateInputHandler(Stage.Root(), 1, true);
    Taker first(Notes, 'a', 10), boat(Notes, 'b', 5, true), second(Notes, 'c', 10), last(Notes, 'd', 1);
    for (Taker* taker : {&first, &boat, &second, &last}) handler.RegisterTouchListener(*taker);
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

    // A finger that vanishes while the handler sleeps is canceled when it wakes.
    DeviceInput::MoveTouch(78, {10, 10});
    Frame();
    static_cast<Component&>(handler).SetEnabled(false);
    DeviceInput::EndTouch(78);
    Frame();
    Frame();
    EXPECT_FALSE(boat.Held->IsFinished());
    static_cast<Component&>(handler).SetEnabled(true);
    Frame();
    EXPECT_TRUE(boat.Held->IsFinished());
}

TEST_F(InputTest, TheMouseIsAFingerOneFrameLater) {
    auto& handler = Manager.CreateInputHandler(Stage.Root(), 1, true);
    Taker taker(Notes, 'm', 1, true);
    handler.RegisterTouchListener(taker);
    DeviceInput::MoveMouse({5, 5});
    DeviceInput::PressMouse(1, true);
    Frame();
    EXPECT_EQ(Notes, "");
    DeviceInput::PressMouse(1, false);
    Frame();
    EXPECT_EQ(Notes, "m");
    EXPECT_EQ(taker.Held->Touch.Button, MouseButton::Right);
    Frame();
    EXPECT_EQ(taker.Held->Touch.phase, TouchPhase::Ended);
    DeviceInput::PressMouse(0, true);
    Frame();
    Frame();
    EXPECT_EQ(Notes, "mm");
    EXPECT_EQ(taker.Held->Touch.Button, MouseButton::Left);
    DeviceInput::PressMouse(0, false);
}

TEST_F(InputTest, AKeyPressedAndLetGoInOneFrameDoesNotStick) {
    auto& handler = Manager.CreateInputHandler(Stage.Root(), 1, true);
    Taker taker(Notes, 'k', 1, true);
    handler.RegisterListenerToKey(taker, KeyCode::A);
    DeviceInput::PressKey(KeyCode::A, true);
    DeviceInput::PressKey(KeyCode::A, false);
    DeviceInput::PressKey(KeyCode::D, true);
    Frame();
    EXPECT_EQ(Notes, "k");
    Frame();
    EXPECT_EQ(taker.Stroke->State, KeyState::released);
}

}
}
