// The texture memory in a full room, once the player has opened several menus and the game has freed the textures that
// only those menus use.

#include "benchmarks/bench.h"
#include "economy/shop/shop_menu_controller.h"
#include "economy/shop/shop_menu_view.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "tests/game/angler.h"

#include <epoxy/gl.h>

namespace tidewake {
namespace {

// The size of all textures, including their mipmaps.
double TextureMegabytes() {
    constexpr uint32_t NAMES = 10000; // enough, since the driver uses the lowest free names
    double bits = 0;
    for (uint32_t name = 1; name < NAMES; ++name) {
        if (!glIsTexture(name)) continue;
        glBindTexture(GL_TEXTURE_2D, name);
        for (int level = 0, width = 1; width > 0; ++level) {
            int height = 0, pixel = 0;
            glGetTexLevelParameteriv(GL_TEXTURE_2D, level, GL_TEXTURE_WIDTH, &width);
            glGetTexLevelParameteriv(GL_TEXTURE_2D, level, GL_TEXTURE_HEIGHT, &height);
            for (GLenum channel :
                 {GL_TEXTURE_RED_SIZE, GL_TEXTURE_GREEN_SIZE, GL_TEXTURE_BLUE_SIZE, GL_TEXTURE_ALPHA_SIZE}) {
                int size = 0;
                glGetTexLevelParameteriv(GL_TEXTURE_2D, level, channel, &size);
                pixel += size;
            }
            bits += double(width) * height * pixel;
        }
    }
    return bits / 8e6;
}

class Walk {
public:
    static double In(const std::string& stage) { // returns the texture memory in MB after the walk
        static Walk walk;
        return walk.Through(stage);
    }

private:
    Walk() {
        Random::Global() = Random(1);    // so that the sea is always the same
        glEnable(GL_RASTERIZER_DISCARD); // draw nothing, to save time
        _player.SignInAsGuest();
        _player.End();
        server::Store(_server.Folder() + "/server.db")
            .Change("UPDATE users SET xp = 28133, last_stage = 'gameStageAdventure1'"); // unlocks everything
        _player.Begin();
        _player.WaitFor([&] { return _player.IsInRoom(); });
        _player.Wait(1);
    }

    double Through(const std::string& stage) {
        Weak<GameContext> before = *_player.Game();
        before->ConnectToGameStage(stage);
        _player.WaitFor([&] { return !before && _player.IsInRoom(); });
        _angler.Begin();
        _angler.TakeRewards();
        GameMenuContext& menus = _angler.Menus();
        const std::function<void()> screens[] = {
            [&] { menus.Shop().Show(ShopTab::Gear); },        [&] { menus.Shop().Show(ShopTab::Coin); },
            [&] { menus.GearMenu().ShowBaitInventory(); },    [&] { menus.KitMenu().ShowChooseKitTypeMenu(); },
            [&] { menus.FishBookMenu().ShowFishBookMenu(); },
        };
        for (auto& show : screens) {
            show();
            _player.Wait(1);
            menus.Canvas().Pop();
            _player.Wait(0.5);
        }
        _player.Wait(6);
        Resources::UnloadUnused(); // as the game does every minute
        return TextureMegabytes();
    }

    LogCapture _log;
    InProcessServer _server{7};
    ScriptedPlayer _player{true};
    Angler _angler{_player};
};

const Bench FIRST("picture-memory/first-world", "MB", [] { return Walk::In("gameStageAdventure1"); });
const Bench LAST("picture-memory/last-world", "MB", [] { return Walk::In("gameStageAdventure8"); });

}
}
