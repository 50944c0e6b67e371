#include "gamedata/ad_placement_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void AdPlacementDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        if (!sheet.TryGetBool(line, "Disabled", false))
            _rows.push_back({sheet.GetString(line, "Id"), sheet.GetString(line, "IOSUnitID"),
                             sheet.GetString(line, "AndroidUnitID"), sheet.GetInt(line, "DailyLimit")});
}

}
