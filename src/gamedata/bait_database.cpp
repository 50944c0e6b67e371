#include "gamedata/bait_database.h"

#include "gamedata/authoring/csv_data.h"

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

void BaitDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetString(line, "LegacyId"),
                         sheet.GetInt(line, "MaxCapacity"), sheet.GetBool(line, "IsInfinite"),
                         sheet.GetBool(line, "AlwaysShow"), sheet.GetBool(line, "IsPremium"),
                         sheet.GetEnum(line, "Rarity", Rarity::None), sheet.GetInt(line, "Boost"),
                         sheet.GetInt(line, "Multiplier")});
}

}
