// What every room reads and writes.
#pragma once

#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"
#include "server/store.h"

namespace tidewake::server {

// Part of every leaderboard's id: all boards of an installation belong together.
constexpr const char* REALM = "local";

struct ServerData {
    class Store& Store;
    const GameDatabases& Tables;
    const ServerRules& Rules;
    bool HasTutorials = true; // false: all players count as having completed them

    // Tags give a player access to what is not for everybody.
    bool HasTag(const std::string& uid, const std::string& tag) const {
        return !Store
                    .Select("SELECT 1 FROM users WHERE uid = ? AND instr(',' || tags || ',', ',' || lower(?) || ',')",
                            {uid, tag})
                    .empty();
    }
};

}
