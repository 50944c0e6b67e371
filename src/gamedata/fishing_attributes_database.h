// Upgrades of single fishing attributes, per game mode. Levels follow the order of the rows: the first row of an
// attribute is level 0, the next one level 1, and so on.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_item.h"

namespace tidewake {

struct FishingAttributesConfig {
    std::string GameModeID;
    enum FishingAttribute FishingAttribute = FishingAttribute::None;
    int Level = 0;
    float Value = 0;
    GoodsItem UpgradeCost;

    template<class Visitor> void Fields(Visitor& field) {
        field("GameModeID", GameModeID);
        field("FishingAttribute", FishingAttribute);
        field("Level", Level);
        field("Value", Value);
        field("UpgradeCost", UpgradeCost);
    }
};

class FishingAttributesDatabase {
public:
    const char* GetConfigName() const { return "FishingAttributes"; }

    float GetAttributeValue(const std::string& gameModeID, FishingAttribute attribute, int level) const;
    float GetAttributeUpgradeBonus(const std::string& gameModeID, FishingAttribute attribute, int level) const;
    bool HasReachedMaxLevel(const std::string& gameModeID, FishingAttribute attribute, int level) const;
    const GoodsItem* GetUpgradePrice(const std::string& gameModeID, FishingAttribute attribute, int level) const;
    const GoodsItem* GetUpgradeCurrency(const std::string& gameModeID) const {
        return GetUpgradePrice(gameModeID, FishingAttribute::LineTensionMax, 1);
    }

    template<class Visitor> void Fields(Visitor& field) { field("_fishingAttributesConfig", _fishingAttributesConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    // Returns the rows of this attribute, or nullopt if the game mode has no rows at all.
    std::optional<std::vector<const FishingAttributesConfig*>> Levels(const std::string& gameModeID,
                                                                      FishingAttribute attribute) const;

    std::vector<FishingAttributesConfig> _fishingAttributesConfig;
};

}
