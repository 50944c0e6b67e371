#include "gamedata/bait_database.h"

namespace tidewake {

void BaitDatabase::AfterReading() {
    ConfigTable::AfterReading();
    for (const BaitConfig& bait : _rows)
        if (!bait.LegacyId.empty()) AddAlias(bait.LegacyId, bait);
}

std::vector<uint16_t> BaitDatabase::HashedIds(bool premium) const {
    std::vector<uint16_t> ids;
    for (const BaitConfig& bait : _rows)
        if (bait.IsPremium == premium) ids.push_back(bait.HashedId());
    return ids;
}

}
