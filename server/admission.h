// Connect tokens, from both sides: the backend issues them, the game server lets each in once.
#pragma once

#include "model/connect_token.h"
#include "model/wire_enums.h"
#include "server/store.h"

namespace tidewake::server {

struct Admission {
    std::string Uid, Room, Stage;
    uint64_t ClientId = 0;
    DisconnectReason Refused = DisconnectReason::None; // then the rest is empty
};

SecureTokenServerResponse IssueToken(Store& store, TokenServerResponse token, const std::string& stage);
Admission UseToken(Store& store, std::string_view text);

}
