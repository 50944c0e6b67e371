// What players get for coming back: by days in a row, and by days in all.
#pragma once

#include "gamedata/config_table.h"
#include "model/goods_inventory.h"

namespace tidewake {

struct DailyRewardConfig {
    int DailyCount = 0;  // days in all; 0 for none
    int StreakCount = 0; // days in a row; 0 for none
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
    int GetNextDailyRewardDay(int dailyCount) const; // 0 when there is none

    template<class Visitor> void Fields(Visitor& field) { field("_dailyRewardConfig", _dailyRewardConfig); }
    void ParseConfig(const CSVData& sheet);

private:
    std::optional<GoodsInventory> Reward(int DailyRewardConfig::* counter, int count) const;

    std::vector<DailyRewardConfig> _dailyRewardConfig;
};

}
