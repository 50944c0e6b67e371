#include "gamedata/activity_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void ActivityDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        ActivityConfig activity;
        activity.ID = sheet.GetString(line, "ID");
        activity.AssetID = sheet.GetString(line, "AssetID");
        activity.IsCoop = sheet.GetBool(line, "IsCoop");
        activity.ScoreType = sheet.GetEnum(line, "ScoreType", ActivityScoreType::None);
        activity.EndsOnGoal = sheet.GetBool(line, "EndsOnGoal");
        activity.SpecificFish = sheet.GetBool(line, "SpecificFish");
        activity.MinFishRarity = sheet.GetEnum(line, "MinFishRarity", Rarity::None);
        activity.TargetAmountBase = sheet.GetInt(line, "TargetAmountBase");
        activity.TargetAmountPlayerMult = sheet.GetInt(line, "TargetAmountPlayerMult");
        activity.RandomWeight = sheet.GetInt(line, "RandomWeight");
        activity.MinPlayers = sheet.GetInt(line, "MinPlayers");
        activity.MaxPlayers = sheet.GetInt(line, "MaxPlayers");
        activity.RewardChestID = sheet.GetReferenceIfAny(line, "RewardChestID", "Chest");
        _rows.push_back(std::move(activity));
    }
}

}
