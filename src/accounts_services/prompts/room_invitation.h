// Asks the player whether to follow an invitation to another room.
#pragma once

namespace tidewake {

class GameMenuContext;

struct RoomInvitationPrompt {
    // From now on, asks about each invitation as soon as the player is ready.
    static void AskWhenInvited(GameMenuContext& context);
};

}
