// What the sheets must hold for the game to work, beyond what each table sees of itself.
#pragma once

#include "data/authoring/csv_data.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

#include <map>

namespace tidewake {

using Sheets = std::map<std::string, CSVData>; // by table name

// A text that some row needs, and the place of that row.
struct NeededText {
    std::string Key, Place;
};

// Ids that stand twice, hash alike or hash to 0 (which means "none" in messages), and references to missing rows.
void CheckIds(GameDatabases& databases, const Sheets& sheets, std::vector<std::string>& faults);

// Rows that the game cannot do without, numbers that no player could play with.
void CheckContent(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets,
                  std::vector<std::string>& faults);

std::vector<NeededText> TextKeys(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets);

}
