// An invitation into another room that arrives while the player is in one: asks whether to follow it.
#pragma once

namespace tidewake {

class GameMenuContext;

struct RoomInvitationPrompt {
    static void AskWhenInvited(GameMenuContext& context); // from now on, and each time when the player is ready
};

}
