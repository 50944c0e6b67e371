#include "gamedata/world_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void WorldDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        WorldConfig world{sheet.GetString(line, "Id"), sheet.GetString(line, "SkinId"), line};
        if (world.Id.empty()) continue;
        if (world.SkinId.empty()) world.SkinId = world.Id;
        _rows.push_back(std::move(world));
    }
}

}
