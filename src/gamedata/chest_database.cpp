#include "gamedata/chest_database.h"

#include "common/text_format.h"

namespace tidewake {

std::string ChestConfig::GetPrefabPath() const {
    return "Icons/icon" + StringUtil::UppercaseFirst(AssetName()) + "Prefab";
}
std::string ChestConfig::GetOpenPrefabPath() const {
    return "Icons/icon" + StringUtil::UppercaseFirst(AssetName()) + "OpenPrefab";
}

}
