// From the first start to a room, and back there whatever happens.

#include "app/notices/push_notifications_manager.h"
#include "tests/game/scripted_player.h"

namespace tidewake {
namespace {

TEST(StartTest, ANewPlayerIsAtSeaAfterTwoTapsAndComesBackWithoutAny) {
    server::ServerProcess server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.StartAgain();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
}

TEST(StartTest, AFriendsInvitationLeadsIntoAnotherRoom) {
    server::ServerProcess server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    Weak<GameContext> before = *player.Game();
    PushMessaging::MessageReceivedEvent.Raise({{"joingamestage", "gameStageAdventure1"}, {"sender", "Ann"}});
    ASSERT_TRUE(player.Tap("txt_joinServerInviteConfirmLabel"));
    EXPECT_TRUE(player.WaitFor([&] { return !before.Live() && player.IsInRoom(); }));
    EXPECT_FALSE(Preferences::HasKey("Invitation")); // the next start does not lead there again
}

}
}
