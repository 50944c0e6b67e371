// What fish look like in the sea, tested without a server.

#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/scene.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_glow.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct FishLookTest : testing::Test {
    FishLookTest() { Eye.HalfHeight = 4; }

    // Watches the fish swim for ten seconds. Returns its shortest length on the screen, as a share of its full length,
    // and how often its body bends.
    std::pair<float, int> Swim(const std::string& fish) {
        std::string world;
        DrawingFacts::Of("fish", fish.c_str()).Member("world").Read(world);
        auto& animator =
            NewChild<FishAnimator>(TestScene.Root()).Setup("Fish/Game/" + world + "/" + fish, fish.c_str());
        float narrowest = 1, last = 1;
        int times = 0;
        bool narrows = false;
        for (int i = 0; i < 600; ++i) {
            TestScene.RunFrame(1 / 60.0);
            float share = animator.MeshPivot().Get<Renderer>()->WorldBounds().Size().X / animator.Size().X;
            if (std::abs(share - last) < 1e-4f) continue;
            times += narrows && share > last;
            narrows = share < last;
            narrowest = std::min(narrowest, share);
            last = share;
        }
        animator.Object().Destroy();
        return {narrowest, times};
    }

    std::unique_ptr<Window> Shown = Window::Open("test", 64, 64);
    Scene TestScene;
    Camera& Eye = NewChild<Camera>(TestScene.Root());
};

TEST_F(FishLookTest, HowFarAndHowOftenAFishBendsDependsOnItsSpecies) {
    auto [ray, raysWaves] = Swim("fishEagleRay");
    auto [sardine, sardinesWaves] = Swim("fishSardine");
    auto [crab, crabsWaves] = Swim("fishBeachCrab");
    EXPECT_LT(ray, sardine);
    EXPECT_GT(raysWaves, 1);
    EXPECT_GT(sardinesWaves, 3 * raysWaves);
    EXPECT_EQ(crabsWaves, 0);
}

TEST_F(FishLookTest, SpecialFishSuchAsFireAndIceFishAreSurroundedByGlowingSpecks) {
    constexpr int SIZE = 200;
    Eye.SetTarget(SIZE, SIZE);
    auto motes = [&](const std::string& fish) {
        Eye.RenderNow();
        auto pixels = Eye.ReadPixels();
        int seen = 0;
        for (JsonNode pivot : DrawingFacts::Of("fish", fish.c_str()).Member("glow").Items()) {
            Vec2 at = Eye.WorldToScreen(DrawingFacts::Point(pivot));
            const uint8_t* pixel = &pixels[size_t((SIZE - 1 - int(at.Y)) * SIZE + int(at.X)) * 4];
            seen += pixel[0] + pixel[1] + pixel[2] > 0;
        }
        return seen;
    };
    for (auto element :
         {Element::Dark, Element::Electric, Element::Fire, Element::Grass, Element::Ice, Element::Light}) {
        std::string fish = "fishGoldfish" + std::string(EnumUtil::Name(element));
        EXPECT_EQ(motes(fish), 0);
        auto& glow = NewChild<FishGlow>(TestScene.Root()).Setup(fish.c_str(), element);
        EXPECT_EQ(motes(fish), 5) << fish;
        glow.Object().Destroy();
        TestScene.RunFrame(1 / 60.0);
    }
}

}
}
