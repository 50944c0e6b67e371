#include "gamedata/scheduled_promo_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

const ScheduledPromoConfig* ScheduledPromoDatabase::GetConfig(std::string_view promoId) const {
    if (!_rows.empty()) return Find(promoId);
    LogWarning("ScheduledPromoConfig hasn't been parsed yet");
    return nullptr;
}

void ScheduledPromoDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _rows.push_back({sheet.GetString(line, "Id"), sheet.GetFloat(line, "CooldownHours"),
                         sheet.GetReferenceIfAny(line, "GameModeID", "GameMode"), sheet.GetInt(line, "LevelRequired")});
}

}
