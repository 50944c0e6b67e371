// Asks the player whether to follow an invitation to another room.
#pragma once

namespace tidewake {

class GameMenuContext;

struct RoomInvitationPrompt {
    // From now on, asks the player about each invitation as soon as their line is in and no menu is open.
    static void AskWhenInvited(GameMenuContext& context);
};

}
