// Reads the authored sheets into the tables of the game data, and reports everything in them that would not work.
#pragma once

#include "gamedata/game_databases.h"
#include "server/game/server_rules.h"

#include <map>

namespace tidewake {

using SheetTexts = std::map<std::string, std::string>; // by file name, such as "Fish.tsv"

SheetTexts ReadSheets(const std::string& folder);

// Fills the databases and rules, which must be empty. Returns the faults as lines of text, each with the file, the line
// if known, and the reason. The data can be used only if there are no faults.
std::vector<std::string> BuildGameData(const SheetTexts& sheets, GameDatabases& databases, ServerRules& serverRules);

}
