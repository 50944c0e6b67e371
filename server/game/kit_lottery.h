// Draws the piece of gear that lies in a chest.
#pragma once

#include "gamedata/chest_database.h"
#include "model/wire_records.h"
#include "server/game/server_data.h"

namespace tidewake::server {

struct KitLottery {
    static NetworkKitData Draw(const ServerData& data, const ChestConfig& chest);
    static NetworkKitData Draw(const ServerData& data, GoodsType type, Rarity rarity);
};

}
