// How long particle effects stay alive.

#include "engine/motion/particle_system.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

constexpr float STEP = 0.125f;

struct ParticleTest : testing::Test {
    // A slow frame counts for only 1/15 second. Scale it to STEP.
    ParticleTest() { TestScene.SetTimeScale(15 * STEP); }

    ParticleSystem& New(ParticleEffect effect, SceneObject& parent) {
        return NewChild<ParticleSystem>(parent).Setup(std::make_shared<const ParticleEffect>(std::move(effect)));
    }
    // Runs up to 40 frames, until the system is no longer alive. Returns the number of frames.
    int Frames(const ParticleSystem& system) {
        int frames = 0;
        for (; frames < 40 && system.IsAlive(); ++frames) TestScene.RunFrame(STEP);
        return frames;
    }

    Scene TestScene;
};

TEST_F(ParticleTest, AParticleSystemIsAliveWhileItHasParticlesOrWillCreateMore) {
    struct Case {
        const char* Name;
        ParticleEffect Effect;
        int Frames;
    };
    const Case CASES[] = {
        {"one burst at the start", {.Duration = 0, .Bursts = {{0, 5}}, .Life = 0.5f}, 4},
        {"a second burst after half a second", {.Duration = 1, .Bursts = {{0, 1}, {0.5f, 1}}, .Life = 1}, 12},
        {"particles for half a second", {.Duration = 0.5f, .Rate = 16, .Life = 0.25f}, 6},
        {"no particles", {.Duration = 0}, 0},
        {"endless loop", {.Duration = 0.5f, .Loop = true, .Rate = 8, .Life = 0.25f}, 40},
    };
    for (const Case& c : CASES) {
        auto& system = New(c.Effect, TestScene.Root());
        system.PlayOnStart = false;
        TestScene.RunFrame(STEP);
        EXPECT_FALSE(system.IsAlive()) << c.Name;
        system.Play();
        EXPECT_EQ(Frames(system), c.Frames) << c.Name;
        system.Object().Destroy();
    }
}

TEST_F(ParticleTest, StoppingOrDisablingASystemAlsoStopsItsChildren) {
    auto& system = New({.Loop = true, .Rate = 8, .Life = 0.5f}, TestScene.Root());
    auto& child = New({.Loop = true, .Rate = 8, .Life = 1}, system.Object());
    TestScene.RunFrame(STEP); // both start by themselves
    TestScene.RunFrame(STEP);
    TestScene.RunFrame(STEP);
    system.Stop();
    EXPECT_EQ(Frames(system), 8); // the child's last particle lives longest
    system.Emit(1);
    EXPECT_EQ(Frames(system), 4);

    system.Play();
    TestScene.RunFrame(STEP);
    system.Object().SetActive(false);
    EXPECT_FALSE(child.IsAlive());
    system.Object().SetActive(true);
    EXPECT_TRUE(child.IsAlive());
}

}
}
