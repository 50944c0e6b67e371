// The game's entry point: opens the window and starts a DevContext in it, or runs a demo (--demo).
#include "app/boot/dev_context.h"
#include "app/boot/frame_rate_setup.h"
#include "common/game_version.h"
#include "engine/device/crash_report.h"
#include "engine/device/files.h"
#include "engine/render/application.h"
#include "engine/scene.h"
#include "fishing/demo/test_world.h"
#include "fishing/demo/zoo_fisher_toggle.h"
#include "gamedata/signing_key.h"
#include "hud/demo/test_orvel_view_tabbed.h"
#include "ui/demo/ui_demo.h"

#include <csignal>
#include <cstring>
#include <iostream>

using namespace tidewake;

static constexpr std::string_view ICON = "Icons/lootCoin";

static int RunDemo(std::string_view name) {
    std::function<void(Scene&)> begin;
    if (name == "ui") begin = OpenUiDemo;
    if (name == "sea") begin = [](Scene& scene) { NewChild<TestWorld>(scene.Root()); };
    if (name == "fishers") begin = [](Scene& scene) { NewChild<ZooFisherToggle>(scene.Root()); };
    if (name == "tabs")
        begin = [](Scene& scene) {
            auto& canvas = NewChild<OrvelCanvas>(scene.Root()).Setup();
            canvas.Push(TestOrvelViewTabbed::Create(canvas));
        };
    if (begin) return Application::Run("Tidewake: " + std::string(name), ICON, 540, 960, begin);
    std::cerr << "Available demos: --demo ui, --demo tabs, --demo sea, --demo fishers\n";
    return 2;
}

int main(int count, char** arguments) {
    CrashReport::Watch("Tidewake " + GameVersion::GetVersionAndBuild());
    Files::DeleteDrafts(Files::DataFolder());
    if (!SigningKey::Load(Files::GameDataFolder())) {
        std::cerr << "There is no game data in " << Files::GameDataFolder() << ". Start the game with ./play.\n";
        return 1;
    }
    if (count > 1) return RunDemo(count == 3 && !std::strcmp(arguments[1], "--demo") ? arguments[2] : "");
    // Closing the terminal ends the game like Ctrl-C, unless the signal is ignored, as under nohup.
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    return Application::Run("Tidewake", ICON, 540, 960, [](Scene& scene) {
        scene.Root().Add<FrameRateSetup>();
        DevContext::Create(scene);
    });
}
