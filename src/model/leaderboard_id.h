// Ids of leaderboards, such as "local:adventure:fishSardine". Client and server both build them here.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct LeaderboardID {
    static constexpr const char* FISHER_SCORE = "fishscore"; // the overall board; a species' board is named by its id

    static std::string Of(const std::string& realm, const std::string& gameModeID, const std::string& name) {
        return realm + ":" + gameModeID + ":" + name;
    }
};

}
