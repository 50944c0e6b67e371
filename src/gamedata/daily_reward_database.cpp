#include "gamedata/daily_reward_database.h"

#include "gamedata/authoring/csv_data.h"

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

void DailyRewardDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line)
        _dailyRewardConfig.push_back({sheet.GetInt(line, "DailyCount"), sheet.GetInt(line, "StreakCount"),
                                      sheet.GetGoods(line, "Reward1"), sheet.GetGoods(line, "Reward2")});
}

}
