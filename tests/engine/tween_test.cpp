// What tweens and sequences call, when, and at which values they end.

#include "engine/motion/curve.h"
#include "engine/motion/tween.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

constexpr float STEP = 0.125f; // seconds per frame; adds up without rounding errors

class Widget : public Component {
public:
    float Value = 0;

    Tween To(float seconds, float end) {
        return Tweens::To(
                   *this, seconds, [this] { return Value; }, [this](float value) { Value = value; }, end)
            .Ease(Ease::Linear);
    }
};

struct TweenTest : testing::Test {
    // A slow frame counts for only 1/15 second. Scale it to STEP.
    TweenTest() { TestScene.SetTimeScale(15 * STEP); }

    std::string Notes;
    std::function<void()> Note(std::string text) {
        return [this, text] { Notes += text; };
    }
    // Runs some frames. Returns Target.Value after each frame, times 100, and what callbacks have noted.
    std::string Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            TestScene.RunFrame(STEP);
            Notes += std::to_string(std::lround(Target.Value * 100)) + " ";
        }
        return std::exchange(Notes, "");
    }

    Scene TestScene;
    Widget& Target = NewChild<Widget>(TestScene.Root());
};

TEST_F(TweenTest, ATweenEndsWithoutFurtherCallbacksIfItsObjectIsDestroyed) {
    auto& other = NewChild<Widget>(TestScene.Root());
    auto onObject = Tweens::Move(other.Object(), 1, {1, 0, 0}).Then(Note("moved "));
    auto onComponent = Tweens::Start(other, 1, [&](float) { Notes += "step "; }).Then(Note("then "));
    Tweens::Sequence(Target)
        .Append(Tweens::Start(other, 0.25f, [&](float) { Notes += "member "; }))
        .Append(Target.To(0.25f, 1));
    EXPECT_EQ(Run(1), "step member 0 ");

    other.Object().Destroy();
    EXPECT_FALSE(onObject.IsRunning());
    onComponent.Complete();
    EXPECT_EQ(Run(3), "0 50 100 "); // the rest of the sequence goes on
    EXPECT_FALSE(onComponent.IsRunning());

    // If a callback destroys its tween's target, the rest of that tween is dropped. Other tweens go on.
    auto& third = NewChild<Widget>(TestScene.Root());
    Tweens::Start(third, 0, [&](float) { third.Object().Destroy(); }).Then(Note("then "));
    EXPECT_EQ(Run(2), "100 100 ");
}

TEST_F(TweenTest, DelayedRepeatedAndCombinedTweensHaveTheCorrectValueInEachFrame) {
    struct Case {
        const char* Name;
        std::function<Tween()> Start;
        const char* Expected; // what Run returns for 8 frames
    };
    auto call = [&](const char* text) { return Note(text); };
    const Case CASES[] = {
        {"a delayed tween starts from the value at the end of the delay",
         [&] {
             Target.To(0, 1);
             return Target.To(0.25f, 2).Delay(0.25f).OnStart(call("start ")).Then(call("then "));
         },
         "100 start 100 150 then 200 200 200 200 200 "},
        {"a sequence with Append, Wait, Call and Join",
         [&]() -> Tween {
             return Tweens::Sequence(Target)
                 .Append(Target.To(0.25f, 1))
                 .Call(call("call "))
                 .Wait(0.25f)
                 .Append(Target.To(0.25f, 0))
                 .Join(Tweens::Sequence(Target).Wait(0.125f).Call(call("joined ")))
                 .Append(Tween())
                 .Then(call("then "));
         },
         "50 call 100 100 100 joined 50 then 0 0 0 "},
        {"of two inserted tweens, the one that starts later sets the value",
         [&]() -> Tween {
             return Tweens::Sequence(Target).Insert(0.25f, Target.To(0, 3)).Insert(0, Target.To(0.5f, 1)).Delay(0.125f);
         },
         "0 25 300 75 100 100 100 100 "},
        {"a looping sequence starts again from its first values",
         [&] { return Tweens::Sequence(Target).Append(Target.To(0.25f, 1)).Wait(0.125f).Loop().Ease(Ease::Linear); },
         "50 100 0 50 100 0 50 100 "},
        {"a loop that goes back and forth",
         [&] { return Target.To(0.25f, 1).Loop(3, Repeat::Yoyo).Then(call("then ")); },
         "50 100 50 0 50 then 100 100 100 "},
        {"a loop that adds to the value each time",
         [&] { return Target.To(0.25f, 1).Loop(FOREVER, Repeat::Incremental); }, "50 100 150 200 250 300 350 400 "},
        {"an end value relative to the start value", [&] { return Target.Value = 1, Target.To(0.25f, 1).Relative(); },
         "150 200 200 200 200 200 200 200 "},
    };
    for (const Case& c : CASES) {
        Tweens::Kill(Target);
        Target.Value = 0;
        c.Start();
        EXPECT_EQ(Run(8), c.Expected) << c.Name;
    }
}

TEST_F(TweenTest, CompleteJumpsToTheEndAndKillStopsInPlace) {
    auto start = [&] {
        return Tweens::Sequence(Target)
            .Call(Note("show "))
            .Append(Target.To(0.25f, 1).Then(Note("member ")))
            .Wait(9)
            .Call(Note("skipped "))
            .Append(Target.To(0.25f, 2))
            .Then(Note("then "));
    };
    Tween tween = start();
    Run(1);
    tween.Complete();
    EXPECT_EQ(Run(1), "then 200 ");
    EXPECT_FALSE(tween.IsRunning());

    Target.Value = 0;
    tween = start();
    Run(1);
    tween.Kill();
    tween.Complete();
    EXPECT_EQ(Run(1), "50 ");

    // Complete takes an endless tween to the end of its current loop.
    tween = Target.To(0.5f, 1).Loop().Then(Note("then "));
    tween.Complete();
    EXPECT_EQ(Run(1), "then 100 ");
}

class LateStarter : public Component {
protected:
    void OnStart() override {
        Tweens::Between(*this, 1, 0.5f, 1.f, [this](float s) { Object().SetScale(s); });
    }
};

TEST_F(TweenTest, ANewTweenAppliesItsFirstValueBeforeTheFrameIsDrawn) {
    float drawn = 0;
    TestScene.TweensEvent.Join(Target, [&](float) { // called after this frame's update of all running tweens
        if (!drawn) NewChild<LateStarter>(Target);
    });
    TestScene.DrawEvent.Join(Target, [&] { drawn = Target.Object().Children()[0]->Scale().X; });
    TestScene.RunFrame(STEP);
    EXPECT_EQ(drawn, 0.5f);
}

TEST_F(TweenTest, RealTimeTweensContinueWhileTheGameIsStopped) {
    TestScene.SetTimeScale(0);
    Target.To(0.25f, 1).RealTime();
    auto& other = NewChild<Widget>(TestScene.Root());
    other.To(0.25f, 1);
    // A frame takes 0.125 seconds, but real-time tweens advance by at most 0.05 seconds per frame.
    EXPECT_EQ(Run(3), "20 40 60 ");
    EXPECT_EQ(other.Value, 0);
}

TEST(CurveTest, NeverOvershootsItsKeys) {
    const Curve curve{{0, 0}, {1, 1}, {2, 1}, {4, 0}};
    for (float t = -1; t < 5; t += 0.1f) {
        EXPECT_GE(curve.At(t), 0) << "At " << t;
        EXPECT_LE(curve.At(t), 1) << "At " << t;
    }
    EXPECT_EQ(curve.At(1), 1);
    EXPECT_NEAR(curve.At(1.5f), 1, 1e-6);
    EXPECT_NEAR(curve.At(3), 0.5f, 1e-6);
}

}
}
