// The species of fish.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

class FishUpgradeDatabase;

struct FishConfig {
    std::string Id; // for a special variant: the id of the base species, followed by the name of the element
    bool HasSpecialVariant = false;
    enum Element Element = Element::None; // None unless this is a special variant
    std::string WorldId, RegionId;
    // A measure of the species' size. Its length in metres, its mass and the size of its drawing are computed from this
    // value.
    int LengthPixel = 0;
    enum Rarity Rarity = Rarity::None;
    int Rank = 0;       // order in the fish book
    float MaxSpeed = 0; // world units per second
    float FishPower = 0;
    float Mass = 0;

    uint16_t HashedId() const { return CRC::CRC16(Id); }
    std::string TitleId() const { return "txt_" + Id; }
    bool SpecialFish() const { return Element != Element::None; }
    std::string GetPrefabPath() const { return "Fish/Game/" + WorldId + "/" + Id + "Prefab"; }
    std::string GetMenuPrefabPath() const { return "Fish/Menu/" + WorldId + "/" + Id + "MenuPrefab"; }
    float GetLengthMeters() const;
    float GetLengthMeters(float scaleFactor) const { return GetLengthMeters() * scaleFactor; }
    std::string ToString() const;

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("HasSpecialVariant", HasSpecialVariant);
        field("Element", Element);
        field("WorldId", WorldId);
        field("RegionId", RegionId);
        field("LengthPixel", LengthPixel);
        field("Rarity", Rarity);
        field("Rank", Rank);
        field("MaxSpeed", MaxSpeed);
        field("FishPower", FishPower);
        field("Mass", Mass);
    }
};

class FishDatabase : public ConfigTable<FishConfig> {
public:
    static constexpr const char* DefaultFishId = "fishGoldfish";

    FishDatabase() : ConfigTable("Fish", "_fishConfig") {}
    const FishConfig* GetConfig(std::string_view fishId) const { return Find(fishId); }
    const FishConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    const FishConfig* GetDefaultConfig() const { return Find(DefaultFishId); }

    // These functions take a list of species ids, such as the one in a filter. All of them ignore unknown ids, except
    // GetMaxFisherScoreForFishIDs.
    std::vector<const FishConfig*> GetConfigsForFishIDs(const std::vector<std::string>& fishIDs) const;
    int GetMaxFisherScoreForFishIDs(const std::vector<std::string>& fishIDs) const { return 5 * int(fishIDs.size()); }
    int GetMaxUpgradeCountForFishIDs(const FishUpgradeDatabase& fishUpgradeDB,
                                     const std::vector<std::string>& fishIDs) const;
    int GetMaxNormalCountForFishIDs(const std::vector<std::string>& fishIDs) const;
    int GetMaxSpecialCountForFishIDs(const std::vector<std::string>& fishIDs) const;

    void ParseConfig(const CSVData& sheet);
    void Generate(); // gives each species its region and adds the special variants
};

}
