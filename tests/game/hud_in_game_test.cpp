// The HUD of a real game: toasts come one at a time and lie in front, and whoever is in the room stays in the tray.

#include "app/session/clients_manager.h"
#include "hud/game/game_hud_controller.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/toast_notifications.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "protocol/session_messages.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(HudInGameTest, ToastsAndPlayersComeAndGo) {
    LogCapture log;
    server::ServerProcess server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menu = player.Game()->GameMenuContext();
    GameHudView& hud = menu.Hud().View();
    auto& toasts = NewChild<ToastNotificationController>(menu).Setup(menu, *hud.Toasts);
    std::vector<Weak<ToastNotificationWidget>> all;
    for (const char* title : {"one", "two", "three"}) {
        auto& toast = ToastNotificationWidget::Create(title, "", "Icons/iconMissionPrefab");
        all.push_back(toast);
        toast.Button->AddCallback([&toasts] { toasts.HideToast(); });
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
    player.Tap(hud.PauseButton->GetScreenPosition()); // the toast lies over it
    player.Wait(0.5);
    EXPECT_EQ(shown(), "1");
    EXPECT_FALSE(hud.IsPauseMenuVisible());
    player.Wait(4.1);
    EXPECT_EQ(shown(), "2");
    player.Wait(4.5);
    EXPECT_EQ(shown(), "");

    // Somebody whose connection was lost is back before the server gives up the old one.
    ClientsManager& clients = player.Game()->ClientContext().ClientsManager();
    auto avatars = [&] {
        player.Wait(0.1);
        int count = 0;
        hud.Object().ForEachBelow<WidgetAvatarIcon>([&](WidgetAvatarIcon&) { ++count; });
        return count;
    };
    ASSERT_EQ(avatars(), 1);
    uint64_t before = clients.Me()->ClientID;
    clients.OnReceiveClientInfoUpdate({.ClientID = before + 1, .Config = clients.Me()->Config});
    clients.RemoveClient(before);
    EXPECT_EQ(avatars(), 1);
    clients.RemoveClient(before + 1);
    EXPECT_EQ(avatars(), 0);
}

}
}
