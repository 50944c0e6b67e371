#include "gamedata/power_up_database.h"

namespace tidewake {

std::vector<uint16_t> PowerUpDatabase::GetHashedIdByPowerUpType(PowerUpType type) const {
    if (_rows.empty()) LogWarning("PowerUpDatabase hasn't been parsed yet");
    std::vector<uint16_t> ids;
    for (const PowerUpConfig& powerUp : _rows)
        if (powerUp.Type == type) ids.push_back(powerUp.HashedId());
    return ids;
}

}
