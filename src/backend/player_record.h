// The room in which a player is now, according to the server's directory of rooms.
#pragma once

#include "common/date_time.h"

namespace tidewake {

struct PlayerRecord {
    std::string UID;
    std::string RoomID; // empty if the player is in no room
    std::string GameStageID;
    std::string UpdateTime; // UTC; received with a fraction of a second, which AfterReading removes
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
