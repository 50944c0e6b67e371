// Reads the authored sheets into the tables of the game data, and names everything in them that would not work.
#pragma once

#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

#include <map>

namespace tidewake {

using SheetTexts = std::map<std::string, std::string>; // by file name, such as "Fish.tsv"

SheetTexts ReadSheets(const std::string& folder);

// Fills the empty databases and rules. Each fault is a line with file, line and reason; without any, the data is fit to
// play.
std::vector<std::string> BuildGameData(const SheetTexts& sheets, GameDatabases& databases, ServerRules& serverRules);

}
