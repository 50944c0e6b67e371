// The species that the player has caught, with the best size, the count and the upgrade level of each.
#pragma once

#include "engine/event.h"
#include "gamedata/fish_database.h"
#include "gamedata/fish_upgrade_database.h"
#include "gamedata/game_mode_database.h"
#include "model/caught_fish.h"
#include "model/wire_records.h"

#include <set>

namespace tidewake {

struct PlayerFishBookEvents {
    Event<const FishBookEntryProfile&, bool> FishBookUpdatedEvent; // the bool is true for a new best size
    Event<> FishBookNewEntriesClearedEvent;
};

class PlayerFishBook {
public:
    using FishIDs = std::vector<std::string>;
    using Configs = std::vector<const FishConfig*>;

    PlayerFishBook(const FishDatabase& fishDB, const FishUpgradeDatabase& fishUpgradeDB)
        : _fishDB(fishDB)
        , _fishUpgradeDB(fishUpgradeDB) {}
    PlayerFishBookEvents& Events() { return _events; }

    void OnFishCaught(const CaughtFish& fish); // updates the book at once; later, the server sends its own version
    void Sync(const std::vector<FishBookEntryProfile>& fishes);
    void UpgradeFish(const FishConfig& fishConfig);
    bool IsDirty() const { return _isDirty; } // true if the book should be requested from the server

    FishBookEntryProfile GetByHashedId(uint16_t id) const; // returns an empty entry for a species that was never caught
    bool HasNewEntries() const { return !_firstCatchEntries.empty() || !_newBestEntries.empty(); }
    bool IsNewFish(uint16_t hashedId) const { return _firstCatchEntries.contains(hashedId); }
    // True if this size is the player's new best for the species and hasn't been shown yet. A catch that only equals
    // the old best sets no new best, because with the best gear, all fish have the largest size.
    bool IsBestFish(uint16_t hashedId, float scale) const {
        return _newBestEntries.contains(hashedId) && AreAlike(GetByHashedId(hashedId).Scale, scale);
    }
    void ClearNewEntries();
    void ClearNewEntry(uint16_t hashedId) { _firstCatchEntries.erase(hashedId); }
    void ClearBestEntry(uint16_t hashedId) { _newBestEntries.erase(hashedId); }

    Configs GetNormalFishConfigs(const FishIDs& fishIDs) const { return Filter(fishIDs, false); }
    Configs GetSpecialFishConfigs(const FishIDs& fishIDs) const { return Filter(fishIDs, true); }
    int GetFishCaughtCount(const Configs& fishConfigs) const;
    int ComputeFisherScoreForFishIDs(const FishIDs& fishIDs) const;
    int GetFisherScoreMax(const FishIDs& fishIDs) const { return _fishDB.GetMaxFisherScoreForFishIDs(fishIDs); }
    int ComputeTotalUpgradeCount(const FishIDs& fishIDs) const;
    int GetUpgradeCountMax(const FishIDs& fishIDs) const {
        return _fishDB.GetMaxUpgradeCountForFishIDs(_fishUpgradeDB, fishIDs);
    }
    // Returns the best rating that all of these species have reached. Empty if any of them was never caught.
    std::optional<Rating> FindBestCompletedRating(const Configs& configs) const;

    const FishUpgradeConfig* GetUpgradeConfig(const FishConfig& fishConfig) const;
    int GetUpgradeFishAmountNeeded(const FishConfig& fishConfig, int level) const;
    bool IsUpgradable(const FishConfig& fishConfig) const;
    std::optional<GoodsItem> GetUpgradeCost(const FishConfig& fishConfig) const;
    // Searches all species, or only the given ones. Returns null if none can be upgraded.
    const FishConfig* GetCheapestUpgradableFish(const FishIDs* among = nullptr) const;

    static std::string GetFishPictureName(const GameModeConfig& gameModeConfig, const std::string& fishId) {
        return gameModeConfig.FishbookPhoto ? gameModeConfig.ID + "-" + fishId : "picture";
    }

private:
    static bool AreAlike(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b)); }
    Configs Filter(const FishIDs& fishIDs, bool special) const;
    void Set(const FishBookEntryProfile& entry);

    const FishDatabase& _fishDB;
    const FishUpgradeDatabase& _fishUpgradeDB;
    PlayerFishBookEvents _events;
    std::vector<FishBookEntryProfile> _fishes; // in the order in which they were added
    std::set<uint16_t> _firstCatchEntries, _newBestEntries;
    bool _isDirty = true, _isFirstSyncDone = false;
};

}
