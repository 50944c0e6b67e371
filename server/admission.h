// Connect tokens, from both sides: the backend issues them, the game server lets each in once. A good token is a taken
// place in its room.
#pragma once

#include "model/connect_token.h"
#include "model/wire_enums.h"
#include "server/store.h"

#include <map>

namespace tidewake::server {

struct Admission {
    std::string Uid, Room, Stage;
    uint64_t ClientId = 0;
    DisconnectReason Refused = DisconnectReason::None; // then the rest is empty
};

// Ends those that the player had before.
SecureTokenServerResponse IssueToken(Store& store, TokenServerResponse token, const std::string& stage);
Admission UseToken(Store& store, std::string_view text);
// By room: how many other players hold a good token for it
std::map<std::string, int> PromisedPlaces(Store& store, const std::string& stage, const std::string& exceptUid);

}
