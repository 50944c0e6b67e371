// Filters that select which species live at a game stage.
#pragma once

#include "gamedata/fish_database.h"

namespace tidewake {

struct FishFilterConfig {
    std::string FilterID;
    // In the sheet: species to include in any case. In the built data: all species that the filter selects.
    std::vector<std::string> FishIDs;
    std::string WorldID, RegionID;
    bool Common = false, Uncommon = false, Rare = false, Epic = false, Legendary = false;
    bool Dark = false, Electric = false, Fire = false, Grass = false, Ice = false, Light = false;

    template<class Visitor> void Fields(Visitor& field) {
        field("FilterID", FilterID);
        field("FishIDs", FishIDs);
        field("WorldID", WorldID);
        field("RegionID", RegionID);
        field("Common", Common);
        field("Uncommon", Uncommon);
        field("Rare", Rare);
        field("Epic", Epic);
        field("Legendary", Legendary);
        field("Dark", Dark);
        field("Electric", Electric);
        field("Fire", Fire);
        field("Grass", Grass);
        field("Ice", Ice);
        field("Light", Light);
    }
};

class FishFilterDatabase : public ConfigTable<FishFilterConfig> {
public:
    static constexpr const char* DefaultFishFilterID = "fishFilterWorld0";

    explicit FishFilterDatabase(const FishDatabase& fishDB)
        : ConfigTable("FishFilter", "_fishFilterConfig")
        , _fishDB(fishDB) {}
    const FishFilterConfig* GetConfig(std::string_view filterID) const { return Find(filterID); }
    const FishFilterConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    const FishFilterConfig* GetDefaultConfig() const { return Find(DefaultFishFilterID); }

    static bool SatisfiesFilter(const FishConfig& fishConfig, const FishFilterConfig& filter);

    void ParseConfig(const CSVData& sheet);
    void Generate(); // completes FishIDs with all species that match the other fields

private:
    const FishDatabase& _fishDB;
};

}
