#include "gamedata/player_name_database.h"

#include "common/collections.h"

namespace tidewake {

std::string PlayerNameDatabase::GenerateRandomName() const {
    std::string adjective = ListExtension::PickOne(_adjectives);
    return adjective + ListExtension::PickOne(_nouns);
}

}
