// The demos show each world and each fisher without a server.

#include "app/session/game_camera_controller.h"
#include "engine/render/image_file.h"
#include "engine/render/mesh_renderer.h"
#include "fishing/demo/test_world.h"
#include "fishing/demo/zoo_fisher_toggle.h"
#include "fishing/world/ground.h"
#include "fishing/world/sky.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(WorldDemoTest, TheButtonsShowEachWorldInTurnAndGenerateANewSeaFloor) {
    LogCapture log;
    SigningKey::Load(Files::GameDataFolder());
    ScriptedPlayer player; // only its scene and its finger are used
    player.End();
    NewChild<TestWorld>(player.TestScene().Root());
    TestWorldController* world = nullptr;
    ASSERT_TRUE(player.WaitFor([&] { return (world = player.TestScene().Root().GetBelow<TestWorldController>()); }));
    player.Wait(0.2);
    auto tap = [&](const char* label) {
        ASSERT_TRUE(player.Tap(label));
        player.Wait(0.2);
    };
    auto& sky = *player.TestScene().Root().GetBelow<Sky>();
    for (auto& layer : sky.Object().Children())
        if (layer->Name() == "ParallaxBackground") // shores and other backgrounds begin at the water
            EXPECT_NEAR(BoundsBelow(*layer).Min.Y, -0.5f, 0.1f);
    auto& camera = *player.TestScene().Root().GetBelow<GameCameraController>();
    for (float end : {-1000.f, 1000.f}) { // the sea floor fills the screen, even at the ends of the world
        camera.SetPosition(end, 0);
        player.Frame();
        player.TestScene().Root().ForEachBelow<Ground>([&](Ground& ground) {
            Bounds floor = ground.Object().GetBelow<MeshRenderer>()->WorldBounds();
            EXPECT_LE(floor.Min.X, camera.MinX() + 0.01f);
            EXPECT_GE(floor.Max.X, camera.MaxX() - 0.01f);
        });
    }
    std::string skins;
    for (int i = 0; i < 8; ++i) {
        skins += world->GetWorldConfig().SkinId + " ";
        if (const char* folder = std::getenv("TIDEWAKE_PICTURES"))
            player.SavePicture(folder + ("/world" + std::to_string(i)) + ".png");
        tap("GENERATE NEW GROUND");
        tap(">"); // taps the last such button, which changes the weather
        player.Tap(player.FindButtons(">")[0]->GetScreenPosition());
        player.Wait(0.2);
    }
    EXPECT_EQ(skins, "WorldTropical WorldReef WorldFjord WorldMist WorldLagoon WorldAzure WorldDeep WorldMoon ");
    EXPECT_EQ(world->GetWorldConfig().SkinId, "WorldTropical"); // after the last world comes the first one
}

TEST(WorldDemoTest, TheArrowButtonsShowTheNextAndThePreviousFisher) {
    ScriptedPlayer player; // only its scene and its finger are used
    player.End();
    NewChild<ZooFisherToggle>(player.TestScene().Root());
    std::string names;
    for (const char* step : {">", "<", "<", ">"}) {
        ASSERT_TRUE(player.Tap(step));
        player.Wait(0.1);
        player.TestScene().Root().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
            if (label.GetText().size() > 1) names += label.GetText() + " ";
        });
    }
    EXPECT_EQ(names, "Penny Hunter Dragon Hunter ");
}

}
}
