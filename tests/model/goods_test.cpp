#include "engine/json.h"
#include "engine/log.h"
#include "model/goods_inventory.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

TEST(GoodsTest, AnInventoryGroupsGoodsByTypeAndKeepsEntriesWhoseAmountIsZero) {
    GoodsItem coins(GoodsType::Loot, 1, 5), bait(GoodsType::Bait, 7, 2), cash(GoodsType::Loot, 2, 1);
    GoodsInventory held({coins, bait, cash, {GoodsType::Loot, 1, 7}});
    EXPECT_EQ(held.AsList(), (std::vector<GoodsItem>{{GoodsType::Loot, 1, 12}, cash, bait})); // grouped by type

    held.Remove({GoodsType::Bait, 7, 100});
    held.Remove({GoodsType::PowerUp, 3, 1}); // was never in the inventory
    EXPECT_EQ(held.Get(GoodsType::Bait, 7).Amount, 0);
    EXPECT_EQ(held.Count(), 2);
    EXPECT_EQ(GoodsInventory(held).AsList().size(), 4u);

    EXPECT_TRUE(held.HasInventory({}));
    EXPECT_TRUE(held.HasInventory(GoodsItem(GoodsType::Hat, 9, 0)));
    EXPECT_FALSE(held.HasInventory({{{GoodsType::Loot, 1, 12}, {GoodsType::Loot, 2, 2}}}));

    held.AddInventory(held);
    EXPECT_EQ(held.Get(GoodsType::Loot, 1).Amount, 24);
    held.Add({GoodsType::Loot, 1, INT32_MAX});
    EXPECT_EQ(held.Get(GoodsType::Loot, 1).Amount, INT32_MAX);
}

TEST(GoodsTest, GoodsCreatedFromATextIdGetTheMatchingNumericId) {
    LogCapture log;
    EXPECT_EQ(GoodsFactory::Create(GoodsType::Loot, "Coin", 10), GoodsItem(GoodsType::Loot, 1, 10));
    EXPECT_EQ(GoodsFactory::Create(GoodsType::License, "AdventureVIP", 1), GoodsItem(GoodsType::License, 1, 1));
    EXPECT_EQ(GoodsFactory::Create(GoodsType::Bait, "baitWorld0", 1), GoodsItem(GoodsType::Bait, 64733, 1));
    EXPECT_EQ(log.Text(), "");
    EXPECT_EQ(GoodsFactory::Create(GoodsType::Loot, "coin", 10).ID, 0);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);

    GoodsItem item(GoodsType::Chest, 5, -1);
    EXPECT_EQ(ToJson(item), R"({"GoodsType":14,"ID":5,"Amount":-1})");
    EXPECT_EQ(GoodsItem::FromJson(ToJson(item)), item);
    EXPECT_EQ(item.ToString(), "[GoodsType = Chest, ID = 5, Amount = -1]");
}
}
}
