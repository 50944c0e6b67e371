// Two players on one screen, as in a development run: each sees what the other does.

#include "app/notices/server_invite_manager.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/gameplay_manager.h"
#include "app/shell/backend_context.h"
#include "backend/vrask_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/boat_states.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(TwoClientsTest, EachSeesTheOthersBoatHookAndFish) {
    ServedWorld server;
    setenv("TIDEWAKE_DEV", "1", 1);
    setenv("TIDEWAKE_CLIENTS", "2", 1);
    ScriptedPlayer player;
    auto games = [&] {
        std::vector<GameContext*> found;
        player.Stage().Root().ForEachBelow<GameContext>([&](GameContext& game) { found.push_back(&game); });
        return found;
    };
    for (size_t i = 0; i < 2; ++i)
        for (const char* label : {"txt_registrationLoginGuest", "txt_registrationSubmit"}) {
            ASSERT_TRUE(player.WaitFor([&] { return !player.FindButtons(label).empty(); }));
            player.Wait(0.5);
            player.Tap(player.FindButtons(label)[0]->GetScreenPosition());
            player.Wait(0.5);
        }
    ASSERT_TRUE(player.WaitFor([&] { return games().size() == 2; }));
    unsetenv("TIDEWAKE_DEV");
    unsetenv("TIDEWAKE_CLIENTS");

    GameContext &first = *games()[0], &second = *games()[1];
    EXPECT_NE(first.PlayerUID(), second.PlayerUID());
    auto boatOf = [](GameContext& seenBy, GameContext& owner) -> BoatEntity* {
        for (BoatEntity* boat : seenBy.EntityManager().GetEntitiesByType<BoatEntity>())
            if (boat->OwnerId() == owner.ClientId() && boat->Hook()) return boat;
        return nullptr;
    };
    ASSERT_TRUE(player.WaitFor([&] { return boatOf(first, second) && boatOf(second, first); }));

    // Who reads the chat is shown as busy.
    auto occupation = [&] {
        auto seen = first.ClientContext().ClientsManager().GetClient(second.ClientId());
        return seen ? seen->Config.CurrentOccupation : PlayerOccupation::None;
    };
    for (bool isReading : {true, false}) {
        second.GameMenuContext().HudView().ChatWindow->SetVisible(isReading);
        auto busyWith = isReading ? PlayerOccupation::Chat : PlayerOccupation::Fishing;
        EXPECT_TRUE(player.WaitFor([&] { return occupation() == busyWith; }, 10));
    }

    // The first one fishes, in the upper or the lower half; the other one watches.
    Vec2 middle = first.GameCamera().Camera().WorldToScreen(first.GameCamera().Object().WorldPosition());
    ASSERT_TRUE(player.WaitFor([&] { return boatOf(first, first)->SM().IsIn(BoatStates::Idle); }));
    auto hooked = [&]() -> FishEntity* { // as the other one sees it
        for (FishEntity* fish : second.EntityManager().GetEntitiesByType<FishEntity>())
            if (fish->OwnerId() == first.ClientId()) return fish;
        return nullptr;
    };
    for (int i = 0; i < 5 && !hooked(); ++i) {
        player.Swipe({middle.X - 80, middle.Y + 60}, {middle.X + 100, middle.Y - 60});
        player.WaitFor([&] { return hooked(); }, 30);
    }
    ASSERT_TRUE(hooked());
    player.Wait(0.5);
    if (const char* folder = std::getenv("TIDEWAKE_PICTURES")) player.SavePicture(folder + std::string("/two.png"));
    ASSERT_TRUE(hooked());
    Vec3 hook = boatOf(second, first)->Hook()->Position(), fish = hooked()->Position();
    EXPECT_LT(hook.Y, 0);
    EXPECT_LT((hook.XY() - fish.XY()).Length(), 2);
    EXPECT_TRUE(boatOf(second, second)->SM().IsIn(BoatStates::Idle));

    // The second one reels its hook in, in the other half.
    middle = second.GameCamera().Camera().WorldToScreen(second.GameCamera().Object().WorldPosition());
    BoatEntity& boat = *boatOf(second, second);
    auto isIn = [&] { return boat.SM().IsIn(BoatStates::PostCollect); };
    for (int i = 0; i < 3 && !isIn(); ++i) { // a fish may tear it off
        player.WaitFor([&] { return boat.SM().IsIn(BoatStates::Idle) && boat.CanCast(); }, 10);
        player.Swipe({middle.X - 80, middle.Y + 60}, {middle.X + 100, middle.Y - 60});
        player.Wait(1);
        DeviceInput::MoveTouch(1, middle);
        player.WaitFor([&] { return isIn() || boat.SM().IsIn(BoatStates::Idle); }, 15);
        if (!isIn()) DeviceInput::EndTouch(1);
    }
    EXPECT_TRUE(isIn());
    DeviceInput::EndTouch(1);

    first.System().Backend().VraskManager()->Invite(second.PlayerUID(), {});
    auto& invitation = second.System().ServerInviteManager().Invitation();
    ASSERT_TRUE(player.WaitFor([&] { return invitation.has_value(); }, 20));
    EXPECT_EQ(invitation->FromPlayerName, first.System().Backend().CurrentUser()->PlayerName);
    EXPECT_FALSE(first.System().ServerInviteManager().Invitation());
}

}
}
