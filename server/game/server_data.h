// What all rooms share: the database, the game data and the server's rules.
#pragma once

#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"
#include "server/store.h"

namespace tidewake::server {

// The first part of every leaderboard's id, the same for the whole installation
constexpr const char* REALM = "local";

struct ServerData {
    class Store& Store;
    const GameDatabases& Tables;
    const ServerRules& Rules;
    bool HasTutorials = true; // false: all players count as having completed them

    // A tag, such as "tester", gives a player access to features that not everybody has.
    bool HasTag(const std::string& uid, const std::string& tag) const {
        return !Store
                    .Select("SELECT 1 FROM users WHERE uid = ? AND instr(',' || tags || ',', ',' || lower(?) || ',')",
                            {uid, tag})
                    .empty();
    }
};

}
