#include "gamedata/fish_upgrade_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

const FishUpgradeConfig* FishUpgradeDatabase::GetConfig(std::string_view fishId, Rarity rarity) const {
    const FishUpgradeConfig *own = nullptr, *shared = nullptr;
    bool anyShared = false;
    for (const FishUpgradeConfig& config : _fishUpgradeConfig) {
        anyShared |= config.FishID.empty();
        if (config.FishID.empty() ? config.Rarity == rarity : config.FishID == fishId)
            (config.FishID.empty() ? shared : own) = &config;
    }
    if (own) return own;
    if (!anyShared) LogWarning("FishUpgradeDatabase hasn't been parsed yet");
    return shared;
}

void FishUpgradeDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        auto rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        std::string fishId = sheet.GetReferenceIfAny(line, "FishID", "Fish");
        auto ladder =
            std::ranges::find_if(_fishUpgradeConfig, [&](auto& l) { return l.Rarity == rarity && l.FishID == fishId; });
        if (ladder == _fishUpgradeConfig.end()) ladder = _fishUpgradeConfig.insert(ladder, {rarity, fishId, {}, {}});
        ladder->Amount.push_back(sheet.GetInt(line, "Amount"));
        ladder->Cost.push_back(sheet.GetGoods(line, "Cost").value_or(GoodsItem()));
    }
}

}
