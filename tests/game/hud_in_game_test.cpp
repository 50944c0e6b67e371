// Toasts over a real game: one at a time, and a tapped one makes room.

#include "hud/game/game_hud_controller.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/toast_notifications.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(ToastTest, OneAtATimeInTheirOrder) {
    LogCapture log;
    server::ServerProcess server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menu = player.Game()->GameMenuContext();
    auto& toasts = NewChild<ToastNotificationController>(menu).Setup(menu, menu.Hud().View());
    std::vector<Weak<ToastNotificationWidget>> all;
    for (const char* title : {"one", "two", "three"}) {
        auto& toast = ToastNotificationWidget::Create(title, "", "Icons/iconMissionPrefab");
        all.push_back(toast);
        toasts.MaybeShowToast(toast);
    }
    auto shown = [&] {
        std::string names;
        for (size_t i = 0; i < all.size(); ++i)
            if (all[i].Live() && all[i]->IsVisible()) names += std::to_string(i);
        return names;
    };
    player.Wait(0.5);
    EXPECT_EQ(shown(), "0");
    toasts.HideToast(); // tapped
    player.Wait(0.5);
    EXPECT_EQ(shown(), "1");
    player.Wait(4.1);
    EXPECT_EQ(shown(), "2");
    player.Wait(4.5);
    EXPECT_EQ(shown(), "");
}

}
}
