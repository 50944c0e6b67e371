// Particle effects at sea and in menus.

#include "engine/motion/particle_system.h"
#include "engine/scene.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(EffectsTest, PlayToTheirLastParticleAndThenRest) {
    constexpr float STEP = 0.1f;
    Scene stage;
    stage.SetFixedStep(STEP);
    auto& player = NewChild<ParticlePlayer>(stage.Root()).Setup(1);
    auto play = [&](Vec3 at) { return player.PlayParticleFX(SpecialFXBank::Instance().FireworkFX, at); };
    auto run = [&](float seconds) {
        for (float time = 0; time < seconds; time += STEP) stage.RunFrame(STEP);
    };
    ParticlePrefab* first = play({2.3f, -0.5f});
    ASSERT_TRUE(first);
    EXPECT_FALSE(play({2.9f, -0.1f})); // one effect a spot
    run(0.8f);
    EXPECT_TRUE(first->Particle().IsAlive()); // the flash is over, the confetti still falls
    run(2);
    EXPECT_FALSE(first->Object().IsActive());

    first->Recycle(); // once more than it was played
    EXPECT_NE(play({2.3f, -0.5f}), play({9, 9}));
}

}
}
