#include "gamedata/mission_database.h"

#include "common/enum_util.h"

namespace tidewake {

std::string MissionConfig::ToString() const {
    return "[MissionConfig ID: " + ID + " AssetID: " + AssetID + " Kind: " + std::string(EnumUtil::Name(Kind)) + "]";
}

}
