// Missions. Each has one or more tiers. For completing a tier, the player gets an amount of LootID::Cash.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct MissionConfig {
    std::string ID, GameModeID;
    std::string AssetID; // if not empty, used instead of the ID to find the texts
    MissionKind Kind = MissionKind::None;
    MissionObjective Objective = MissionObjective::None;
    std::vector<int> Tiers;      // progress needed to complete each tier
    std::vector<int> CashReward; // for each tier
    // Conditions for progress: at least this rarity and rating, and this element. With AnyElement, every special fish
    // counts.
    enum Rarity Rarity = Rarity::None;
    enum Rating Rating = Rating::None;
    enum Element Element = Element::None;
    bool AnyElement = false;
    bool IsPremium = false;
    int Multiplier = 0;
    std::string ChestID;
    int Rank = 0; // order on the screen

    uint16_t HashedID() const { return CRC::CRC16(ID); }
    std::string TitleID() const { return "txt_" + AssetName() + "Title"; }
    std::string DescID() const { return "txt_" + AssetName() + "Desc"; }
    std::string ToString() const;

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("GameModeID", GameModeID);
        field("AssetID", AssetID);
        field("Kind", Kind);
        field("Objective", Objective);
        field("Tiers", Tiers);
        field("CashReward", CashReward);
        field("Rarity", Rarity);
        field("Rating", Rating);
        field("Element", Element);
        field("AnyElement", AnyElement);
        field("IsPremium", IsPremium);
        field("Multiplier", Multiplier);
        field("ChestID", ChestID);
        field("Rank", Rank);
    }

private:
    const std::string& AssetName() const { return AssetID.empty() ? ID : AssetID; }
};

class MissionDatabase : public ConfigTable<MissionConfig> {
public:
    static constexpr const char* TutorialMissionId = "missionTutorialCatchFish";

    MissionDatabase() : ConfigTable("Mission", "_missionConfig") {}
    const MissionConfig* GetConfig(std::string_view missionId) const { return Find(missionId); }
    const MissionConfig* GetConfigByHashedId(uint16_t missionHashedID) const { return Find(missionHashedID); }
    void ParseConfig(const CSVData& sheet);
};

}
