#include "gamedata/fishing_attributes_database.h"

#include "common/enum_util.h"
#include "common/text_format.h"

namespace tidewake {

template<class... Args> static void Warn(const char* format, const Args&... args) {
    LogWarning(FormatText(format, {TextArg(args)...}));
}

std::optional<std::vector<const FishingAttributesConfig*>>
FishingAttributesDatabase::Levels(const std::string& gameModeID, FishingAttribute attribute) const {
    std::vector<const FishingAttributesConfig*> levels;
    bool isKnown = false;
    for (const FishingAttributesConfig& config : _fishingAttributesConfig) {
        if (config.GameModeID != gameModeID) continue;
        isKnown = true;
        if (config.FishingAttribute == attribute) levels.push_back(&config);
    }
    return isKnown ? std::optional(std::move(levels)) : std::nullopt;
}

float FishingAttributesDatabase::GetAttributeValue(const std::string& gameModeID, FishingAttribute attribute,
                                                   int level) const {
    auto levels = Levels(gameModeID, attribute);
    if (!levels) {
        Warn("Could not GetAttributeValue for game mode {0} on attribute {1}", gameModeID, EnumUtil::Name(attribute));
        return 0;
    }
    if (level >= 0 && level < int(levels->size())) return (*levels)[size_t(level)]->Value;
    Warn("Trying to get an invalid level in GetAttributeValue for attribute {0} (level {1})", EnumUtil::Name(attribute),
         level);
    return levels->empty() ? 0 : levels->front()->Value;
}

float FishingAttributesDatabase::GetAttributeUpgradeBonus(const std::string& gameModeID, FishingAttribute attribute,
                                                          int level) const {
    auto levels = Levels(gameModeID, attribute);
    if (levels && level >= 0 && level < int(levels->size())) {
        bool isLast = level + 1 == int(levels->size());
        return isLast ? 0 : (*levels)[size_t(level) + 1]->Value - (*levels)[size_t(level)]->Value;
    }
    Warn("Could not GetAttributeUpgradeBonus for game mode {0} on attribute {1} for level {2}", gameModeID,
         EnumUtil::Name(attribute), level);
    return 0;
}

bool FishingAttributesDatabase::HasReachedMaxLevel(const std::string& gameModeID, FishingAttribute attribute,
                                                   int level) const {
    auto levels = Levels(gameModeID, attribute);
    if (levels && level >= 0 && level < int(levels->size())) return level + 1 == int(levels->size());
    if (levels)
        Warn("Trying to get an invalid level in HasReachedMaxLevel for attribute {0} (level {1})",
             EnumUtil::Name(attribute), level);
    else
        Warn("Could not check HasReachedMaxLevel in game mode {0} for unknown attribute {1}", gameModeID,
             EnumUtil::Name(attribute));
    return true;
}

const GoodsItem* FishingAttributesDatabase::GetUpgradePrice(const std::string& gameModeID, FishingAttribute attribute,
                                                            int level) const {
    auto levels = Levels(gameModeID, attribute);
    if (levels && level >= 0 && level < int(levels->size())) return &(*levels)[size_t(level)]->UpgradeCost;
    if (levels)
        Warn("Trying to get an invalid level in GetUpgradePrice for attribute {0} (level {1})",
             EnumUtil::Name(attribute), level);
    else
        Warn("Could not GetUpgradePrice for game mode {0} on attribute {1} for level {2}", gameModeID,
             EnumUtil::Name(attribute), level);
    return nullptr;
}

}
