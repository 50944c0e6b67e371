// Connect tokens: the backend issues them, and the game server accepts each of them once. While a token is valid, it
// reserves a place in its room.
#pragma once

#include "model/connect_token.h"
#include "model/wire_enums.h"
#include "server/store.h"

#include <map>

namespace tidewake::server {

struct Admission {
    std::string Uid, Room, Stage;
    uint64_t ClientId = 0;
    DisconnectReason Refused = DisconnectReason::None; // if set, the other fields are empty
};

// Issues a token that is valid for a minute, and invalidates the player's earlier ones.
SecureTokenServerResponse IssueToken(Store& store, TokenServerResponse token, const std::string& stage);
Admission UseToken(Store& store, std::string_view text);
// Returns how many players, except this one, hold a valid token for each room of the stage.
std::map<std::string, int> PromisedPlaces(Store& store, const std::string& stage, const std::string& exceptUid);

}
