#include "gamedata/fish_filter_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

bool FishFilterDatabase::SatisfiesFilter(const FishConfig& fishConfig, const FishFilterConfig& filter) {
    const bool rarities[] = {false, filter.Common, filter.Uncommon, filter.Rare, filter.Epic, filter.Legendary};
    const bool elements[] = {false, filter.Dark, filter.Electric, filter.Fire, filter.Grass, filter.Ice, filter.Light};
    if (fishConfig.SpecialFish())
        return size_t(fishConfig.Element) < std::size(elements) && elements[size_t(fishConfig.Element)];
    return size_t(fishConfig.Rarity) < std::size(rarities) && rarities[size_t(fishConfig.Rarity)];
}

void FishFilterDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        FishFilterConfig filter;
        filter.FilterID = sheet.GetString(line, "FilterID");
        if (filter.FilterID.empty()) continue;
        filter.FishIDs = sheet.GetListString(line, "FishIDs");
        filter.WorldID = sheet.GetReferenceIfAny(line, "WorldID", "World");
        filter.RegionID = sheet.GetString(line, "RegionID");
        auto flag = [&](const char* name, bool& value) { value = sheet.GetBool(line, name); };
        filter.Flags(flag);
        _rows.push_back(std::move(filter));
    }
}

void FishFilterDatabase::Generate() {
    for (FishFilterConfig& filter : _rows) {
        std::vector<std::string> chosen;
        auto add = [&chosen](const std::string& id) {
            if (!id.empty() && std::ranges::find(chosen, id) == chosen.end()) chosen.push_back(id);
        };
        for (const FishConfig& fish : _fishDB.GetConfigs()) {
            bool isNear = (filter.WorldID.empty() || fish.WorldId == filter.WorldID) &&
                          (filter.RegionID.empty() || fish.RegionId == filter.RegionID);
            if (isNear && SatisfiesFilter(fish, filter)) add(fish.Id);
        }
        for (const std::string& id : filter.FishIDs) {
            bool isKnown = std::ranges::any_of(_fishDB.GetConfigs(), [&](auto& fish) { return fish.Id == id; });
            if (!isKnown) LogError("Invalid fishID '" + id + "' in filter '" + filter.FilterID + "'");
            add(id);
        }
        filter.FishIDs = std::move(chosen);
        if (filter.FishIDs.empty()) LogError("FishFilter " + filter.FilterID + " doesn't match any fish");
        if (filter.FishIDs.size() > 100) LogWarning("FishFilter " + filter.FilterID + " matched over 100 fish");
    }
}

}
