#include "gamedata/fish_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "gamedata/fish_upgrade_database.h"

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

}
