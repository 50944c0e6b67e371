// Words for random player names.
#pragma once

#include "gamedata/config_table.h"

namespace tidewake {

class PlayerNameDatabase {
public:
    enum class WordType { Noun, Adjective };

    const char* GetConfigName() const { return "PlayerName"; }
    std::string GenerateRandomName() const; // an adjective and a noun, such as "JollyOtter"

    template<class Visitor> void Fields(Visitor& field) {
        field("_nouns", _nouns);
        field("_adjectives", _adjectives);
    }
    void ParseConfig(const CSVData& sheet);

private:
    std::vector<std::string> _nouns, _adjectives;
};

}
