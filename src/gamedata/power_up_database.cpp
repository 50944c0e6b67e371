#include "gamedata/power_up_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

std::vector<uint16_t> PowerUpDatabase::GetHashedIdByPowerUpType(PowerUpType type) const {
    if (_rows.empty()) LogWarning("PowerUpDatabase hasn't been parsed yet");
    std::vector<uint16_t> ids;
    for (const PowerUpConfig& powerUp : _rows)
        if (powerUp.Type == type) ids.push_back(powerUp.HashedId());
    return ids;
}

void PowerUpDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetEnum(line, "Type", PowerUpType::KillFishes),
                         sheet.GetEnum(line, "RarityEffect", Rarity::None),
                         sheet.GetEnum(line, "RarityVisual", Rarity::None),
                         sheet.GetEnum(line, "Element", Element::None), sheet.GetInt(line, "MaxCapacity")});
}

}
