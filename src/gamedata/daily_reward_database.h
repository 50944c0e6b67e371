// Rewards for playing on many days, either in a row or in total.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

namespace tidewake {

struct DailyRewardConfig {
    int DailyCount = 0;  // total days needed for this reward; 0 if it is for a streak
    int StreakCount = 0; // days in a row needed; 0 if it is for total days
    std::optional<GoodsItem> Reward1, Reward2;

    template<class Visitor> void Fields(Visitor& field) {
        field("DailyCount", DailyCount);
        field("StreakCount", StreakCount);
        field("Reward1", Reward1);
        field("Reward2", Reward2);
    }
};

class DailyRewardDatabase {
public:
    const char* GetConfigName() const { return "DailyReward"; }
    const std::vector<DailyRewardConfig>& GetConfigs() const { return _dailyRewardConfig; }
    std::optional<GoodsInventory> GetDailyReward(int dailyCount) const {
        return Reward(&DailyRewardConfig::DailyCount, dailyCount);
    }
    std::optional<GoodsInventory> GetStreakReward(int streakCount) const {
        return Reward(&DailyRewardConfig::StreakCount, streakCount);
    }
    int GetNextDailyRewardDay(int dailyCount) const; // 0 if there is none

    template<class Visitor> void Fields(Visitor& field) { field("_dailyRewardConfig", _dailyRewardConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    std::optional<GoodsInventory> Reward(int DailyRewardConfig::* counter, int count) const;

    std::vector<DailyRewardConfig> _dailyRewardConfig;
};

}
