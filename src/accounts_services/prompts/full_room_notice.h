// A player who follows a friend ends up in another room of the same stage if the friend's room is full, or if the
// friend has left by then. This notice tells the player why.
#pragma once

namespace tidewake {

class GameMenuContext;

struct FullRoomNotice {
    static void ShowIfFriendIsElsewhere(GameMenuContext& context); // call once in each session
};

}
