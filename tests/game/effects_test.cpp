// Particle effects at sea and in menus.

#include "engine/motion/particle_system.h"
#include "engine/scene.h"
#include "fishing/effects/bubble_fx.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "hud/menu/game_menu_events.h"
#include "hud/menu/game_menu_special_fx_manager.h"
#include "rewards_inventory/rewards/animated_icon_spawner.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(EffectsTest, EndWithTheirLastParticleAndCanBeReused) {
    constexpr float STEP = 0.1f;
    Scene scene;
    // A slow frame counts for only 1/15 second. Scale it to STEP.
    scene.SetTimeScale(15 * STEP);
    auto& player = NewChild<ParticlePlayer>(scene.Root()).Setup(1);
    auto play = [&](Vec3 at) { return player.PlayParticleFX(SpecialFXBank::Instance().FireworkFX, at); };
    auto run = [&](float seconds) {
        for (float time = 0; time < seconds; time += STEP) scene.RunFrame(STEP);
    };
    ParticlePrefab* first = play({2.3f, -0.5f});
    ASSERT_TRUE(first);
    EXPECT_FALSE(play({2.9f, -0.1f})); // only one effect at a time per spot
    run(0.8f);
    EXPECT_TRUE(first->Particle().IsAlive()); // the flash is over, the confetti still falls
    run(2);
    EXPECT_FALSE(first->Object().IsActive());

    first->Recycle(); // a second call must do nothing
    EXPECT_NE(play({2.3f, -0.5f}), play({9, 9}));
}

TEST(EffectsTest, BubblesAppearOnlyInWater) {
    Scene scene;
    auto& bubbles = NewChild<BubbleFXManager>(scene.Root()).Setup();
    for (float y : {-3.f, 1.f}) BubbleFX::Create(bubbles, {0, y}, 2); // under water, and in the air above it
    std::vector<float> heights;
    scene.Root().ForEachBelow<BubbleFX>([&](BubbleFX& bubble) {
        if (bubble.Object().IsActive()) heights.push_back(bubble.Object().Position().Y);
    });
    ASSERT_EQ(heights.size(), 2u);
    EXPECT_LT(std::ranges::max(heights), -2);
}

TEST(EffectsTest, ParticleEffectsInMenusCanBeStoppedBeforeTheyFinish) {
    Scene scene;
    GameMenuEvents events;
    auto& effects = NewChild<GameMenuSpecialFXManager>(scene.Root()).Setup(SpecialFXBank::Instance(), events);
    auto playing = [&] {
        scene.RunFrame(1 / 60.0);
        int count = 0;
        scene.Root().ForEachBelow<ParticlePrefab>([&](ParticlePrefab& effect) { count += effect.Object().IsActive(); });
        return count;
    };
    events.StampingEndedEvent.Raise(0, {});
    EXPECT_EQ(playing(), 1);
    effects.EndImpacts();
    EXPECT_EQ(playing(), 0);
}

TEST(EffectsTest, FlyingCoinsFallNoLowerAtALowFrameRate) {
    Scene scene;
    auto& spawner = NewChild<AnimatedIconSpawner>(scene.Root());
    int arrived = 0;
    Weak<SceneObject> coin = scene.Root().NewChild("Coin");
    spawner.Animate(*coin.Live(),
                    {.EndPos = {10, 10}, .OnEndPosReached = {[&] { ++arrived; }}, .VelocityMin = 0, .VelocityMax = 0});
    float lowest = 0;
    for (int frame = 0; frame < 50 && coin.Live(); ++frame) {
        scene.RunFrame(0.1); // game time advances by less
        if (coin.Live()) lowest = std::min(lowest, coin->WorldPosition().Y);
    }
    EXPECT_GT(lowest, -2);
    EXPECT_EQ(arrived, 1);
}

}
}
