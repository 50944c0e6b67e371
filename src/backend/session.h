// Proof of a login at the backend. All managers of one login share one object. It is a secret: no log line holds it.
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
