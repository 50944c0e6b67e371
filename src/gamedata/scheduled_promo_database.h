// Defines when screens with offers may open by themselves.
#pragma once

#include "gamedata/config_table.h"

namespace tidewake {

struct ScheduledPromoConfig {
    std::string Id;
    float CooldownHours = 0;
    std::string GameModeID; // empty for all game modes
    int LevelRequired = 0;

    uint16_t HashedId() const { return CRC::CRC16(Id); }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("CooldownHours", CooldownHours);
        field("GameModeID", GameModeID);
        field("LevelRequired", LevelRequired);
    }
};

class ScheduledPromoDatabase : public ConfigTable<ScheduledPromoConfig> {
public:
    ScheduledPromoDatabase() : ConfigTable("ScheduledPromo", "_scheduledPromoConfig") {}
    const ScheduledPromoConfig* GetConfig(std::string_view promoId) const;
    void ParseConfig(const CSVData& sheet);
};

}
