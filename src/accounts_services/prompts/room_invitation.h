// Asks the player whether to follow an invitation that arrives while the player is in another room.
#pragma once

namespace tidewake {

class GameMenuContext;

struct RoomInvitationPrompt {
    static void AskWhenInvited(GameMenuContext& context); // for every invitation from now on, once the player is ready
};

}
