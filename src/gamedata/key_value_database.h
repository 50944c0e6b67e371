// Single settings of the game, such as prices, cooldowns and switches.
#pragma once

#include "gamedata/config_table.h"

namespace tidewake {

enum class KeyValue : uint8_t {
    ChatPlayerLevelRequired,
    ChatForTesterOnly,
    MessageDuration,
    EnableFeedbackButton,
    FreeChestCooldownHour,
    ChestUnlockCostPerHour,
    UpcomingActivityProductId,
    KitUpgradeBaseFactor,
    KitUpgradeRarityExp,
    KitUpgradeLevelExp,
    KitSellExp,
    KitSellMult,
    KitInventoryLimit,
    WatchAdSkipTimerChestId,
    NotchPhoneModelNames,
    AskForIDFAPermission,
    IDFARequestCooldownHours,
    ContestWinners,
};

struct KeyValueConfig {
    std::string Key, Value;

    template<class Visitor> void Fields(Visitor& field) {
        field("Key", Key);
        field("Value", Value);
    }
};

class KeyValueDatabase {
public:
    const char* GetConfigName() const { return "KeyValue"; }

    // Each function returns the value of a setting. If the setting is missing or malformed, it returns the default and
    // logs a warning. A bool is written as True or False, and decimals with a point.
    bool Get(KeyValue key, bool def) const;
    int Get(KeyValue key, int def) const;
    float Get(KeyValue key, float def) const;
    std::string Get(KeyValue key, const char* def) const;

    int GetChestOpenCost(float hoursLeft) const; // price of opening a chest at once, in LootID::Cash
    int GetContestWinners() const;

    template<class Visitor> void Fields(Visitor& field) { field("_keyValueConfig", _keyValueConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    const std::string* Find(KeyValue key) const;
    template<class T> T Convert(KeyValue key, T def) const;

    std::vector<KeyValueConfig> _keyValueConfig;
};

}
