// The game's entry: one scene, one developer context, and the window around them.
#include "app/boot/dev_context.h"
#include "app/boot/frame_rate_setup.h"
#include "engine/device/files.h"
#include "engine/render/application.h"
#include "engine/scene.h"
#include "gamedata/signing_key.h"
#include "ui/demo/ui_demo.h"

#include <iostream>

using namespace tidewake;

int main(int count, char** arguments) {
    if (count > 1) {
        if (count != 3 || std::string_view(arguments[1]) != "--demo" || std::string_view(arguments[2]) != "ui") {
            std::cerr << "There is only one demo: --demo ui\n";
            return 2;
        }
        return Application::Run("Tidewake: interface", 540, 960, OpenUiDemo);
    }
    if (!SigningKey::Load(Files::GameDataFolder())) {
        std::cerr << "There is no game data in " << Files::GameDataFolder() << ". Start the game with ./play.\n";
        return 1;
    }
    return Application::Run("Tidewake", 540, 960, [](Scene& scene) {
        scene.Root().Add<FrameRateSetup>();
        DevContext::Create(scene);
    });
}
