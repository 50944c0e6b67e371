#include "gamedata/game_mode_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void GameModeDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        GameModeConfig mode;
        mode.ID = sheet.GetString(line, "ID");
        if (mode.ID.empty() || sheet.TryGetBool(line, "Ignore", false)) continue;
        mode.RequireTag = sheet.GetString(line, "RequireTag");
        auto read = [&](const char* name, bool& value) { value = sheet.GetBool(line, name); };
        mode.Switches(read);
        if (mode.FishUpgrade && mode.FishbookPhoto) {
            LogWarning("Fishbook Photo mode only works with NoFishUpgrade. Forcing FishUpgrade to false for mode " +
                       mode.ID);
            mode.FishUpgrade = false;
        }
        _rows.push_back(std::move(mode));
    }
}

}
