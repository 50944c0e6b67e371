// Who follows a friend into a full room, or one who leaves meanwhile, comes out at the same place, but without him: he
// hears why.
#pragma once

namespace tidewake {

class GameMenuContext;

struct FullRoomNotice {
    static void ShowWhenApart(GameMenuContext& context); // in each new session
};

}
