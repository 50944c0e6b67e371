// Tests those lookups and calculations of the game data tables that are easy to get wrong.

#include "engine/json.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "gamedata/kit_prices.h"
#include "gamedata/scheduled_item.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

template<class Table> struct Read {
    explicit Read(const std::string& json) { EXPECT_TRUE(FromJson(json, Rows)); }
    const Table* operator->() const { return &Rows; }
    Table Rows;
};

TEST(TablesTest, RowsAreFoundByIdAndByHash) {
    LogCapture log;
    BaitDatabase empty;
    EXPECT_FALSE(empty.GetConfig("baitWorld0"));
    EXPECT_TRUE(log.Has("BaitDatabase hasn't been parsed yet"));

    // "rod3" and "rod00pk" have the same hash.
    Read<GearDatabase> gear(
        R"({"_gearConfig":[{"Id":"rod3","Rarity":2,"Type":4},{"Id":"rod00pk","Type":4},{"Id":"gloves1","Type":7}]})");
    EXPECT_TRUE(log.Has("E CRC16 collision in GearDatabase between rod00pk and rod3!"));
    EXPECT_EQ(gear->GetConfig("rod3")->Rarity, Rarity::Uncommon);
    EXPECT_EQ(gear->GetConfigByHashedId(gear->GetConfig("rod3")->HashedId())->Id, "rod00pk");
    EXPECT_EQ(gear->GetConfigs(GoodsType::Rod).size(), 2u);
    EXPECT_EQ(gear->GetConfig("rod3")->GetPrefabPath(), "Rods/Game/Rod3Prefab");
    EXPECT_EQ(gear->GetConfig("gloves1")->GetMenuPrefabPath(), "Gloves/Menu/Gloves1IconPrefab");

    Read<BaitDatabase> baits(R"({"_baitConfig":[{"Id":"baitShrimp","LegacyId":"baitOld","Boost":4}]})");
    EXPECT_EQ(baits->GetConfig("baitOld")->Boost, 4);
    EXPECT_EQ(baits->GetConfigByHashedId(CRC::CRC16("baitOld"))->Boost, 4);

    int lines = log.Count(LogLevel::Warning);
    EXPECT_FALSE(gear->GetConfig(""));
    EXPECT_FALSE(baits->GetConfig("baitNew"));
    EXPECT_EQ(log.Count(LogLevel::Warning), lines); // a missing row causes no warning if the table has others

    GameStageDatabase stages;
    EXPECT_FALSE(stages.GetGameStageConfig(""));
    EXPECT_TRUE(log.Has("GameStageDatabase hasn't been parsed yet"));
}

TEST(TablesTest, MissingOrInvalidSettingsGiveTheDefault) {
    LogCapture log;
    Read<KeyValueDatabase> settings(
        R"({"_keyValueConfig":[{"Key":"ChatForTesterOnly","Value":"1"},{"Key":"KitInventoryLimit","Value":"1.5"},
        {"Key":"KitSellMult","Value":"3"},{"Key":"KitSellMult","Value":"1.5"},{"Key":"EnableFeedbackButton","Value":"FALSE"}]})");
    EXPECT_EQ(settings->Get(KeyValue::KitSellMult, 5.0f), 1.5f);
    EXPECT_FALSE(settings->Get(KeyValue::EnableFeedbackButton, true));
    EXPECT_EQ(log.Text(), "");
    EXPECT_TRUE(settings->Get(KeyValue::ChatForTesterOnly, true));
    EXPECT_EQ(settings->Get(KeyValue::KitInventoryLimit, 50), 50);
    EXPECT_EQ(settings->Get(KeyValue::FreeChestCooldownHour, -1.0f), -1);
    EXPECT_EQ(log.Count(LogLevel::Warning), 3);
    EXPECT_TRUE(log.Has("KeyValueDatabase: Missing key: FreeChestCooldownHour"));
}

TEST(TablesTest, PricesOfGearRiseWithRarityAndLevel) {
    LogCapture log; // captures the warnings: all settings are missing, so the defaults apply
    KeyValueDatabase settings;
    auto prices = [&](auto price, Rarity rarity, int levels) {
        std::string all;
        for (int level = 1; level <= levels; ++level) all += std::to_string(price(settings, rarity, level)) + " ";
        return all;
    };
    EXPECT_EQ(prices(KitPrices::GetUpgradeCostAtLevel, Rarity::Common, 5), "500 1200 2000 2900 3800 ");
    EXPECT_EQ(prices(KitPrices::GetUpgradeCostAtLevel, Rarity::Rare, 3), "2600 6200 10300 ");
    EXPECT_EQ(prices(KitPrices::GetSellRewardAtLevel, Rarity::Common, 5), "300 500 700 1000 1300 ");
    EXPECT_EQ(prices(KitPrices::GetSellRewardAtLevel, Rarity::Rare, 3), "600 1200 1900 ");
    EXPECT_EQ(KitPrices::GetUpgradeCostAtLevel(settings, Rarity::Legendary, 0), 0);
}

TEST(TablesTest, PlayersCannotReachLevelsAboveAGapInTheLevelTable) {
    LogCapture log;
    Read<PlayerLevelDatabase> levels(
        R"({"_playerLevelConfig":[{"GameModeID":"m","Level":2,"XP":100},{"GameModeID":"m","Level":3,"XP":300,
        "BaseReward2":{"GoodsType":1,"ID":1,"Amount":9}},{"GameModeID":"m","Level":5,"XP":900}]})");
    for (auto [xp, level] : {std::pair(0, 1), {100, 2}, {299, 2}, {300, 3}, {5000, 3}})
        EXPECT_EQ(levels->GetLevel("m", xp), level);
    EXPECT_EQ(levels->GetLevelMax("m"), 3);
    EXPECT_EQ(levels->GetLevelXPNeededDelta("m", 2), 100);
    EXPECT_TRUE(levels->GetBaseRewards("m", 2)->IsEmpty());
    EXPECT_EQ(levels->GetBaseRewards("m", 3)->Get(GoodsType::Loot, 1).Amount, 9);
    EXPECT_FALSE(levels->GetBaseRewards("m", 4));
    EXPECT_EQ(levels->GetLevel("other", 5), 0);
    EXPECT_TRUE(log.Has("Missing gameModeID from PlayerLevelDatabase: other"));
}

TEST(TablesTest, TheShopOffersLargerCoinPacksToPlayersWhoHaveOrNeedMoreCoins) {
    std::string rows;
    for (int amount : {100, 200, 300, 400, 500})
        rows += R"({"ID":"c)" + std::to_string(amount) + R"(","GroupID":2,"Reward":{"GoodsType":1,"ID":1,"Amount":)" +
                std::to_string(amount) + "}},";
    Read<ProductDatabase> products(R"({"_productConfig":[)" + rows +
                                   R"({"ID":"bait","Reward":{"GoodsType":0,"ID":7,"Amount":1}}]})");
    auto names = [](const ProductDatabase::Products& found) {
        std::string all;
        for (auto* product : found) all += product->ID + " ";
        return all;
    };
    EXPECT_EQ(names(products->GetCoinsProduct(0)), "c100 c300 c500 ");
    EXPECT_EQ(names(products->GetCoinsProduct(150)), "c200 c400 c500 ");
    EXPECT_EQ(names(products->GetCoinsProduct(9999)), "c300 c400 c500 ");
    EXPECT_EQ(names(products->GetBestMissingLootProduct(LootID::Coin, 200)), "c300 c400 ");
    EXPECT_EQ(names(products->GetBestMissingLootProduct(LootID::Coin, 500)), "c500 ");
    EXPECT_EQ(names(products->GetBestMissingLootProduct(LootID::Cash, 1)), "");
    EXPECT_EQ(names(products->GetConfigByRewardGoodsType(GoodsType::Loot)), ""); // products in a group aren't found
    EXPECT_EQ(products->GetConfigByRewardGoodsTypeAndID(GoodsType::Bait, 7)->ID, "bait");
}

TEST(TablesTest, FishSizesConvertToRatingsScoresAndMetres) {
    for (auto [scale, rating] :
         {std::pair(0.5f, Rating::D), {1.0f, Rating::D}, {1.5f, Rating::B}, {1.95f, Rating::S}, {2.0f, Rating::S}})
        EXPECT_EQ(FishUtil::ComputeRatingFromFactor(scale), rating) << "Scale: " << scale;
    EXPECT_EQ(FishUtil::FishScaleFloatToInt(1.2345678f), 1234568);
    EXPECT_EQ(FishUtil::GetFishScore(2), 2000000);
    FishConfig fish;
    for (auto [pixels, metres] : {std::pair(150, 0.225f), {75, 0.056f}, {125, 0.156f}}) {
        fish.LengthPixel = pixels;
        EXPECT_EQ(fish.GetLengthMeters(), metres);
    }
    LogCapture log;
    EXPECT_EQ(FishUtil::GetFishScore(2.5f), 1000000);
    EXPECT_TRUE(log.Has("GetFishScore() can't handle this fish scale: 2.5"));
}

TEST(TablesTest, FindsTheNextDailyRewardAndTheNextStage) {
    Read<DailyRewardDatabase> days(
        R"({"_dailyRewardConfig":[{"StreakCount":1,"Reward1":{"GoodsType":1,"ID":1,"Amount":2}},{"DailyCount":3},{"DailyCount":7}]})");
    EXPECT_EQ(days->GetStreakReward(1)->Get(GoodsType::Loot, 1).Amount, 2);
    EXPECT_FALSE(days->GetDailyReward(0));
    EXPECT_EQ(days->GetNextDailyRewardDay(3), 7);
    EXPECT_EQ(days->GetNextDailyRewardDay(7), 0);

    Read<GameStageDatabase> stages(
        R"({"_gameStageConfig":[{"Id":"a","GameModeID":"m","LevelRequired":5},{"Id":"b","GameModeID":"m","LevelRequired":3}]})");
    EXPECT_EQ(stages->GetNextUnlockGameStage("m", 2)->Id, "a"); // the first in the table, not the lowest level
    EXPECT_FALSE(stages->GetNextUnlockGameStage("m", 5));
    EXPECT_FALSE(stages->GetGameStageConfigUnlockedAtLevel("m", 4));

    ScheduledItem item{DateTime::FromUnixSeconds(10), DateTime::FromUnixSeconds(20)};
    EXPECT_TRUE(item.IsActive(item.StartDate));
    EXPECT_FALSE(item.IsActive(item.EndDate));
}
}
}
