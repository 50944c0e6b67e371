// Proof of a login at the backend, shared by all managers that belong to this login. It is secret, so never log it.
#pragma once

#include "engine/standard.h"

namespace tidewake {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct Session {
    std::string Uid;
    std::string Token;

    void Fields(auto& field) {
        field("Uid", Uid);
        field("Token", Token);
    }
    HttpHeaders AuthHeaders() const;
};

}
