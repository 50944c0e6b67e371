// The ids of boards, such as "local:adventure:fishSardine", by which client and server mean the same one.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct LeaderboardID {
    static constexpr const char* FISHER_SCORE = "fishscore"; // each species' board has the id of the species

    static std::string Of(const std::string& realm, const std::string& gameModeID, const std::string& name) {
        return realm + ":" + gameModeID + ":" + name;
    }
};

}
