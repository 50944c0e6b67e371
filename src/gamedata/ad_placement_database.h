// Where players can watch an ad for a reward.
#pragma once

#include "gamedata/config_table.h"

namespace tidewake {

struct AdPlacementConfig {
    std::string Id;
    std::string IOSUnitID, AndroidUnitID; // ids of this placement at the ad network
    int DailyLimit = 0;

    uint16_t HashedId() const { return CRC::CRC16(Id); }
    const std::string& AdUnitID() const { return AndroidUnitID; }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("IOSUnitID", IOSUnitID);
        field("AndroidUnitID", AndroidUnitID);
        field("DailyLimit", DailyLimit);
    }
};

class AdPlacementDatabase : public ConfigTable<AdPlacementConfig> {
public:
    static constexpr const char* AdPlacementGearChest = "adPlacementGearChest";
    static constexpr const char* AdPlacementSkipChestTimer = "adPlacementSkipChestTimer";

    AdPlacementDatabase() : ConfigTable("AdPlacement", "_adPlacementConfig") {}
    const AdPlacementConfig* GetConfig(std::string_view adPlacementId) const { return Find(adPlacementId); }
    const AdPlacementConfig* GetConfigByHashedID(uint16_t hashedID) const { return Find(hashedID); }
    void ParseConfig(const CSVData& sheet);
};

}
