// Asks the player whether to follow an invitation to another room.
#pragma once

namespace tidewake {

class GameMenuContext;

struct RoomInvitationPrompt {
    // From now on, asks the player about each invitation, as soon as their fishing line is in the boat and nothing
    // covers the sea.
    static void AskWhenInvited(GameMenuContext& context);
};

}
