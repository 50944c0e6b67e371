#include "fishing/fish_book/player_fish_book.h"

#include "gamedata/fish_util.h"

namespace tidewake {

FishBookEntryProfile PlayerFishBook::GetByHashedId(uint16_t id) const {
    for (auto& entry : _fishes)
        if (entry.HashedId == id) return entry;
    return {.HashedId = id};
}

void PlayerFishBook::OnFishCaught(const CaughtFish& fish) {
    _isDirty = true;
    FishBookEntryProfile entry = GetByHashedId(fish.HashedId);
    entry.Scale = std::max(entry.Scale, fish.ScaleFactor);
    ++entry.Count;
    Set(entry);
}

void PlayerFishBook::Sync(const std::vector<FishBookEntryProfile>& fishes) {
    for (auto& entry : fishes) Set(entry);
    _isDirty = false;
    _isFirstSyncDone = true;
}

void PlayerFishBook::Set(const FishBookEntryProfile& entry) {
    float oldScale = GetByHashedId(entry.HashedId).Scale;
    auto known =
        std::find_if(_fishes.begin(), _fishes.end(), [&](auto& other) { return other.HashedId == entry.HashedId; });
    if (known == _fishes.end())
        _fishes.push_back(entry);
    else
        *known = entry;
    bool isNewBest = _isFirstSyncDone && entry.Scale > oldScale && !AreAlike(entry.Scale, oldScale);
    if (isNewBest && oldScale == 0) _firstCatchEntries.insert(entry.HashedId);
    if (isNewBest) _newBestEntries.insert(entry.HashedId);
    _events.FishBookUpdatedEvent.Raise(entry, isNewBest);
}

void PlayerFishBook::UpgradeFish(const FishConfig& fishConfig) {
    if (!IsUpgradable(fishConfig)) return;
    FishBookEntryProfile entry = GetByHashedId(fishConfig.HashedId());
    entry.Count -= GetUpgradeFishAmountNeeded(fishConfig, entry.Level);
    ++entry.Level;
    Set(entry);
}

void PlayerFishBook::ClearNewEntries() {
    _firstCatchEntries.clear();
    _newBestEntries.clear();
    _events.FishBookNewEntriesClearedEvent.Raise();
}

PlayerFishBook::Configs PlayerFishBook::Filter(const FishIDs& fishIDs, bool special) const {
    Configs configs = _fishDB.GetConfigsForFishIDs(fishIDs);
    std::erase_if(configs, [special](const FishConfig* fish) { return fish->SpecialFish() != special; });
    return configs;
}

int PlayerFishBook::GetFishCaughtCount(const Configs& fishConfigs) const {
    return int(std::count_if(fishConfigs.begin(), fishConfigs.end(),
                             [this](const FishConfig* fish) { return GetByHashedId(fish->HashedId()).Scale > 0; }));
}

int PlayerFishBook::ComputeFisherScoreForFishIDs(const FishIDs& fishIDs) const {
    int score = 0;
    for (const FishConfig* fish : _fishDB.GetConfigsForFishIDs(fishIDs))
        score += FishUtil::GetFisherScore(GetByHashedId(fish->HashedId()).Scale);
    return score;
}

int PlayerFishBook::ComputeTotalUpgradeCount(const FishIDs& fishIDs) const {
    int count = 0;
    for (const FishConfig* fish : _fishDB.GetConfigsForFishIDs(fishIDs)) count += GetByHashedId(fish->HashedId()).Level;
    return count;
}

std::optional<Rating> PlayerFishBook::FindBestCompletedRating(const Configs& configs) const {
    Rating lowest = Rating::S;
    for (const FishConfig* fish : configs) {
        float scale = GetByHashedId(fish->HashedId()).Scale;
        if (scale <= 0) return {};
        lowest = std::min(lowest, FishUtil::ComputeRatingFromFactor(scale));
    }
    return lowest;
}

const FishUpgradeConfig* PlayerFishBook::GetUpgradeConfig(const FishConfig& fishConfig) const {
    return _fishUpgradeDB.GetConfig(fishConfig.Id, fishConfig.Rarity);
}

int PlayerFishBook::GetUpgradeFishAmountNeeded(const FishConfig& fishConfig, int level) const {
    const FishUpgradeConfig* steps = GetUpgradeConfig(fishConfig);
    return steps && steps->CanUpgrade(level) ? steps->GetAmount(level) : 0;
}

bool PlayerFishBook::IsUpgradable(const FishConfig& fishConfig) const {
    const FishUpgradeConfig* steps = GetUpgradeConfig(fishConfig);
    FishBookEntryProfile entry = GetByHashedId(fishConfig.HashedId());
    return steps && steps->CanUpgrade(entry.Level) && entry.Count >= steps->GetAmount(entry.Level);
}

std::optional<GoodsItem> PlayerFishBook::GetUpgradeCost(const FishConfig& fishConfig) const {
    const FishUpgradeConfig* steps = GetUpgradeConfig(fishConfig);
    const GoodsItem* cost = steps ? steps->GetCost(GetByHashedId(fishConfig.HashedId()).Level) : nullptr;
    return cost ? std::optional(*cost) : std::nullopt;
}

const FishConfig* PlayerFishBook::GetCheapestUpgradableFish(const FishIDs* among) const {
    const FishConfig* cheapest = nullptr;
    int lowest = 0;
    for (auto& entry : _fishes) {
        const FishConfig* fish = _fishDB.GetConfigByHashedId(entry.HashedId);
        if (fish && among && std::ranges::find(*among, fish->Id) == among->end()) continue;
        std::optional<GoodsItem> cost = fish && IsUpgradable(*fish) ? GetUpgradeCost(*fish) : std::nullopt;
        if (!cost || (cheapest && cost->Amount >= lowest)) continue;
        cheapest = fish;
        lowest = cost->Amount;
    }
    return cheapest;
}

}
