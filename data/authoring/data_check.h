// Checks that the sheets contain everything the game needs, beyond what each table checks by itself.
#pragma once

#include "data/authoring/csv_data.h"
#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

#include <map>

namespace tidewake {

using Sheets = std::map<std::string, CSVData>; // by table name

// A text that must exist: its key, and the place of the row that needs it, such as "Fish.tsv:12".
struct NeededText {
    std::string Key, Place;
};

// Reports ids that occur twice, share a hash or hash to 0 ("none" in messages), and references to missing rows.
void CheckIds(GameDatabases& databases, const Sheets& sheets, std::vector<std::string>& faults);

// Reports missing rows that the game needs, and values that would make it unplayable.
void CheckContent(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets,
                  std::vector<std::string>& faults);

std::vector<NeededText> TextKeys(const GameDatabases& databases, const ServerRules& serverRules, const Sheets& sheets);

}
