#include "gamedata/chest_database.h"

#include "common/text_format.h"
#include "gamedata/authoring/csv_data.h"

namespace tidewake {

std::string ChestConfig::GetPrefabPath() const {
    return "Icons/icon" + StringUtil::UppercaseFirst(AssetName()) + "Prefab";
}
std::string ChestConfig::GetOpenPrefabPath() const {
    return "Icons/icon" + StringUtil::UppercaseFirst(AssetName()) + "OpenPrefab";
}

void ChestDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "ID"), sheet.GetString(line, "AssetID"),
                         sheet.GetFloat(line, "UnlockDurationHours"), sheet.GetListInt(line, "RarityWeights"),
                         sheet.GetListEnum<GoodsType>(line, "GoodsTypes"),
                         sheet.GetReferenceIfAny(line, "InstantID", "Chest")});
}

}
