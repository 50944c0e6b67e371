#include "gamedata/effect_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void EffectDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        EffectConfig effect;
        effect.ID = sheet.GetString(line, "ID");
        effect.Rank = sheet.GetInt(line, "Rank");
        effect.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        effect.Kind = sheet.GetEnum(line, "Kind", EffectKind::None);
        effect.Attribute = sheet.GetEnum(line, "Attribute", FishingAttribute::None);
        effect.Cosmetic = sheet.GetEnum(line, "Cosmetic", CosmeticKind::None);
        effect.Base = sheet.TryGetFloat(line, "Base", 0);
        effect.Increment = sheet.TryGetFloat(line, "Increment", 0);
        effect.MaxLevel = sheet.GetInt(line, "MaxLevel");
        effect.GearTypes = sheet.GetListEnum<GoodsType>(line, "GearTypes");
        effect.NoDrop = sheet.TryGetBool(line, "NoDrop", false);
        _rows.push_back(std::move(effect));
    }
}

}
