// Where a player is playing now, as the directory of rooms knows it.
#pragma once

#include "common/date_time.h"

namespace tidewake {

struct PlayerRecord {
    std::string UID;
    std::string RoomID; // empty when in no room
    std::string GameStageID;
    std::string UpdateTime; // UTC, with a fraction of the second
    DateTime UpdateDateTime;

    void Fields(auto& field) {
        field("UID", UID);
        field("RoomID", RoomID);
        field("GameStageID", GameStageID);
        field("UpdateTime", UpdateTime);
    }
    void AfterReading();
};

}
