// Plays animation clips on a small rig.

#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

constexpr float STEP = 0.125f;

TEST(AnimatorTest, PlaysTheClipWithTheGivenNameAndThenTheClipThatFollowsIt) {
    Scene scene;
    // A slow frame counts for only 1/15 second. Scale it to STEP.
    scene.SetTimeScale(15 * STEP);
    SceneObject& rig = scene.Root().NewChild("Rig");
    SceneObject& arm = rig.NewChild("Torso").NewChild("Arm");
    arm.SetRotation(10);
    SceneObject &calm = rig.NewChild("Calm"), &happy = rig.NewChild("Happy");

    auto clips = std::make_shared<const AnimationClips>(AnimationClips{
        {.Name = "idle",
         .Length = 0.5f,
         .Loop = true,
         .Blend = 0.25f,
         .Tracks = {{"Torso/Arm", Channel::Rotation, {{0, 0}, {0.25f, 20}, {0.5f, 0}}}, {"Happy", Channel::Shown, 0}}},
        {.Name = "cheer",
         .Length = 0.5f,
         .Next = "idle",
         .Blend = 0,
         .Tracks = {{"Torso/Arm", Channel::Rotation, 90},
                    {"Calm", Channel::Shown, 0},
                    {"Torso/Arm", Channel::ScaleX, 2}}},
    });
    auto& animator = rig.Add<Animator>().Setup(clips);

    std::string notes;
    auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            scene.RunFrame(STEP);
            notes += std::to_string(std::lround(arm.Rotation())) + (calm.IsActive() ? "c" : "") +
                     (happy.IsActive() ? "h " : " ");
        }
        return std::exchange(notes, "");
    };
    EXPECT_EQ(run(5), "20c 30c 20c 10c 20c ");
    animator.Play("cheer");
    EXPECT_EQ(run(1), "100h ");
    EXPECT_EQ(arm.Scale().X, 2);
    animator.Play("cheer"); // starts the clip again
    EXPECT_EQ(run(3), "100h 100h 100h ");
    EXPECT_EQ(run(4), "100c 60c 30c 20c "); // blends into the idle clip
    EXPECT_EQ(animator.Playing(), "idle");
    EXPECT_EQ(arm.Scale().X, 1);

    LogCapture log;
    animator.Play("dance");
    EXPECT_EQ(animator.Playing(), "idle");
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    arm.Destroy(); // the other parts still move
    animator.Play("cheer");
    for (int i = 0; i < 2; ++i) scene.RunFrame(STEP);
    EXPECT_FALSE(calm.IsActive());
}

}
}
