// Kinds of chests. Some take time to unlock in a slot, others open at once.
#pragma once

#include "gamedata/config_table.h"
#include "model/wire_enums.h"

namespace tidewake {

struct ChestConfig {
    std::string ID;
    std::string AssetID; // if not empty, used instead of the ID to find texts and icons
    float UnlockDurationHours = 0;
    std::vector<int> RewardWeights; // chances of each rarity for the gear inside, from common to legendary
    std::vector<GoodsType> GoodsTypes;
    std::string InstantID;

    uint16_t HashedID() const { return CRC::CRC16(ID); }
    std::string Title() const { return "txt_" + AssetName() + "Title"; }
    std::string Description() const { return "txt_" + AssetName() + "Desc"; }
    bool NeedsUnlock() const { return UnlockDurationHours > 0; }
    std::string GetPrefabPath() const;
    std::string GetOpenPrefabPath() const;

    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("AssetID", AssetID);
        field("UnlockDurationHours", UnlockDurationHours);
        field("RewardWeights", RewardWeights);
        field("GoodsTypes", GoodsTypes);
        field("InstantID", InstantID);
    }

private:
    const std::string& AssetName() const { return AssetID.empty() ? ID : AssetID; }
};

class ChestDatabase : public ConfigTable<ChestConfig> {
public:
    ChestDatabase() : ConfigTable("Chest", "_chestConfig") {}
    const ChestConfig* GetConfig(std::string_view chestId) const { return Find(chestId); }
    const ChestConfig* GetConfigByHashedId(uint16_t hashedId) const { return Find(hashedId); }
    void ParseConfig(const CSVData& sheet);
};

}
