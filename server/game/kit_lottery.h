// Draws random gear, for chests and for the shop's daily offers.
#pragma once

#include "gamedata/chest_database.h"
#include "server/game/profile.h"

namespace tidewake::server {

struct KitLottery {
    static NetworkKitData Draw(const ServerData& data, const Profile& profile, const ChestConfig& chest);
    static NetworkKitData Draw(const ServerData& data, GoodsType type, Rarity rarity);
};

}
