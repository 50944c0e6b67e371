#include "gamedata/fish_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "gamedata/authoring/csv_data.h"
#include "gamedata/fish_upgrade_database.h"

#include <map>

namespace tidewake {

float FishConfig::GetLengthMeters() const {
    double hundredths = LengthPixel / 100.0;
    return float(double(RoundToWhole(hundredths * hundredths * 100)) / 1000);
}

std::string FishConfig::ToString() const {
    return "[FishConfig Id: " + Id + " Element: " + std::string(EnumUtil::Name(Element)) +
           " Rarity: " + std::string(EnumUtil::Name(Rarity)) + "]";
}

std::vector<const FishConfig*> FishDatabase::GetConfigsForFishIDs(const std::vector<std::string>& fishIDs) const {
    std::vector<const FishConfig*> configs;
    for (const std::string& id : fishIDs)
        if (const FishConfig* fish = GetConfig(id)) configs.push_back(fish);
    return configs;
}

int FishDatabase::GetMaxUpgradeCountForFishIDs(const FishUpgradeDatabase& fishUpgradeDB,
                                               const std::vector<std::string>& fishIDs) const {
    int count = 0;
    for (const FishConfig* fish : GetConfigsForFishIDs(fishIDs))
        if (auto* ladder = fishUpgradeDB.GetConfig(fish->Id, fish->Rarity)) count += ladder->MaxLevel();
    return count;
}

int FishDatabase::GetMaxNormalCountForFishIDs(const std::vector<std::string>& fishIDs) const {
    return int(std::ranges::count_if(GetConfigsForFishIDs(fishIDs), [](auto* fish) { return !fish->SpecialFish(); }));
}

int FishDatabase::GetMaxSpecialCountForFishIDs(const std::vector<std::string>& fishIDs) const {
    return int(std::ranges::count_if(GetConfigsForFishIDs(fishIDs), [](auto* fish) { return fish->SpecialFish(); }));
}

// The pieces do not join at their ends; species are balanced with them as they are.
static float MassOf(int length) {
    auto lerp = [length](float from, float to, float full) {
        return from + (to - from) * std::clamp(float(length) / full, 0.0f, 1.0f);
    };
    if (length <= 100) return lerp(2, 4, 100);
    if (length <= 200) return lerp(4, 8, 200);
    return length <= 400 ? lerp(8, 12, 400) : lerp(12, 20, 800);
}

void FishDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) {
        FishConfig fish;
        fish.Id = sheet.GetString(line, "Id");
        if (fish.Id.empty()) continue;
        fish.HasSpecialVariant = sheet.GetBool(line, "HasSpecialVariant");
        fish.WorldId = "world" + sheet.GetString(line, "WorldId");
        fish.LengthPixel = sheet.GetInt(line, "LengthPixel");
        fish.Rarity = sheet.GetEnum(line, "Rarity", Rarity::None);
        fish.Rank = line;
        fish.MaxSpeed = sheet.GetFloat(line, "MaxSpeed");
        fish.FishPower = std::ldexp(1.0f, int(fish.Rarity) - 1);
        fish.Mass = MassOf(fish.LengthPixel);
        _rows.push_back(std::move(fish));
    }
}

void FishDatabase::Generate() {
    // The region of each world that holds the fewest counted so far, "A" before "B" before "C".
    using Regions = std::array<int, 3>;
    auto place = [](FishConfig& fish, Regions& counts) {
        auto fewest = std::ranges::min_element(counts);
        ++*fewest;
        fish.RegionId = std::string(1, char('A' + (fewest - counts.begin())));
    };
    std::map<std::string, Regions> special;
    std::map<std::pair<std::string, Rarity>, Regions> alike;
    for (FishConfig& fish : _rows) {
        if (!fish.HasSpecialVariant) continue;
        place(fish, special[fish.WorldId]);
        ++alike[{fish.WorldId, fish.Rarity}][size_t(fish.RegionId[0] - 'A')];
    }
    for (FishConfig& fish : _rows)
        if (!fish.HasSpecialVariant) place(fish, alike[{fish.WorldId, fish.Rarity}]);

    for (size_t i = 0, count = _rows.size(); i < count; ++i) {
        if (!_rows[i].HasSpecialVariant) continue;
        for (Element element :
             {Element::Dark, Element::Electric, Element::Fire, Element::Grass, Element::Ice, Element::Light}) {
            FishConfig fish = _rows[i];
            fish.Id += EnumUtil::Name(element);
            fish.HasSpecialVariant = false;
            fish.Element = element;
            fish.Rarity = Rarity::Legendary;
            fish.Rank += 100;
            fish.MaxSpeed *= 1.25f;
            fish.FishPower = 16;
            _rows.push_back(std::move(fish));
        }
    }
}

}
