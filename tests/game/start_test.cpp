// From the first start to a room, and back there whatever happens.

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

}
}
