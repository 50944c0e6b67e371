// Kinds of activities. In an activity, the players in a room compete for a few minutes, or work towards a common goal.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct ActivityConfig {
    std::string ID;
    std::string AssetID; // if not empty, used instead of the ID to find the texts
    bool IsCoop = false;
    ActivityScoreType ScoreType = ActivityScoreType::None;
    bool EndsOnGoal = false;
    bool SpecificFish = false; // only catches of one species, which the server picks at random, add to the score
    Rarity MinFishRarity = Rarity::None;
    // The goal is TargetAmountBase + pace * TargetAmountPlayerMult, and less in a short activity. The server computes
    // the pace: roughly, how many average players would have caught as many fish as the room since the last activity.
    int TargetAmountBase = 0, TargetAmountPlayerMult = 0;
    int RandomWeight = 0;
    int MinPlayers = 0, MaxPlayers = 0;
    std::string RewardChestID; // the prize; if empty, ServerRules.tsv decides (FirstChests and ChestCycle)

    uint16_t HashedID() const { return CRC::CRC16(ID); }
    std::string TitleID() const { return "txt_" + AssetName() + "Title"; }
    std::string ShortTitleID() const { return "txt_" + AssetName() + "TitleShort"; }
    std::string DescID() const { return "txt_" + AssetName() + "Desc"; }

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("AssetID", AssetID);
        field("IsCoop", IsCoop);
        field("ScoreType", ScoreType);
        field("EndsOnGoal", EndsOnGoal);
        field("SpecificFish", SpecificFish);
        field("MinFishRarity", MinFishRarity);
        field("TargetAmountBase", TargetAmountBase);
        field("TargetAmountPlayerMult", TargetAmountPlayerMult);
        field("RandomWeight", RandomWeight);
        field("MinPlayers", MinPlayers);
        field("MaxPlayers", MaxPlayers);
        field("RewardChestID", RewardChestID);
    }

private:
    const std::string& AssetName() const { return AssetID.empty() ? ID : AssetID; }
};

class ActivityDatabase : public ConfigTable<ActivityConfig> {
public:
    ActivityDatabase() : ConfigTable("Activity", "_activityConfig") {}
    const ActivityConfig* GetConfig(uint16_t hashedId) const { return Find(hashedId); }
    void ParseConfig(const CSVData& sheet);
};

}
