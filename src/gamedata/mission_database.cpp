#include "gamedata/mission_database.h"

#include "common/enum_util.h"
#include "gamedata/authoring/csv_data.h"

namespace tidewake {

std::string MissionConfig::ToString() const {
    return "[MissionConfig ID: " + ID + " AssetID: " + AssetID + " Kind: " + std::string(EnumUtil::Name(Kind)) + "]";
}

void MissionDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        MissionConfig mission;
        mission.ID = sheet.GetString(line, "ID");
        mission.GameModeID = sheet.GetReference(line, "GameModeID", "GameMode");
        mission.AssetID = sheet.GetString(line, "AssetID");
        mission.Kind = sheet.GetEnum(line, "Kind", MissionKind::None);
        mission.Objective = sheet.GetEnum(line, "Objective", MissionObjective::None);
        mission.Tiers = sheet.GetListInt(line, "Tiers");
        mission.CashReward = sheet.GetListInt(line, "CashReward");
        mission.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        mission.Rating = sheet.GetEnum(line, "Rating", Rating::None);
        mission.Element = sheet.GetEnum(line, "Element", Element::None);
        mission.AnyElement = sheet.GetBool(line, "AnyElement");
        mission.IsPremium = sheet.GetBool(line, "IsPremium");
        mission.Multiplier = sheet.GetInt(line, "Multiplier");
        mission.ChestID = sheet.GetReferenceIfAny(line, "ChestID", "Chest");
        mission.Rank = sheet.GetInt(line, "Rank");
        _rows.push_back(std::move(mission));
    }
}

}
