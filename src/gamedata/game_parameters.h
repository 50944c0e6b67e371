// Stage, mode, world and other settings of a session in a room. Created when the client receives them from the server,
// and never changed afterwards.
#pragma once

#include "common/game_date_time.h"
#include "gamedata/game_mode_database.h"
#include "gamedata/game_stage_database.h"
#include "gamedata/world_database.h"

namespace tidewake {

struct GameParameters {
    struct GameStageConfig GameStageConfig;
    struct GameModeConfig GameModeConfig;
    struct WorldConfig WorldConfig;
    GameDateTime Time;
    float Width = 0, Height = 0; // of the world, in world units
    float GroundDepth = 0;
    float GroundCurveRandomValue = 0;
    int DecorationRandomSeed = 0;
};

}
