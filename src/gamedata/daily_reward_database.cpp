#include "gamedata/daily_reward_database.h"

namespace tidewake {

std::optional<GoodsInventory> DailyRewardDatabase::Reward(int DailyRewardConfig::* counter, int count) const {
    for (const DailyRewardConfig& config : _dailyRewardConfig)
        if (config.*counter != 0 && config.*counter == count)
            return GoodsInventory::Of({config.Reward1, config.Reward2});
    return std::nullopt;
}

int DailyRewardDatabase::GetNextDailyRewardDay(int dailyCount) const {
    for (const DailyRewardConfig& config : _dailyRewardConfig)
        if (config.DailyCount != 0 && config.DailyCount > dailyCount) return config.DailyCount;
    return 0;
}

}
