#include "gamedata/player_name_database.h"

#include "common/collections.h"
#include "gamedata/authoring/csv_data.h"

namespace tidewake {

std::string PlayerNameDatabase::GenerateRandomName() const {
    std::string adjective = ListExtension::PickOne(_adjectives);
    return adjective + ListExtension::PickOne(_nouns);
}

void PlayerNameDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        std::string word = sheet.GetString(line, "Id");
        if (word.empty()) continue;
        (sheet.GetEnum(line, "WordType", WordType::Noun) == WordType::Adjective ? _adjectives : _nouns).push_back(word);
    }
}

}
