// The player's goods, XP and offers. The client applies changes at once, and the server's amounts correct them.

#include "common/localization.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "economy/promos/scheduled_promo_manager.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "protocol/goods_messages.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

struct EconomyTest : testing::Test, Tracked {
    LogCapture Log;
    PlayerGoodsManager Goods;
    std::string Changes;

    EconomyTest() {
        Goods.Events().LootInventoryChangedEvent.Join(*this, [this](const LootItem& loot, int delta) {
            Changes += std::to_string(loot.Amount) + "(" + std::to_string(delta) + ") ";
        });
    }
    void Tell(int coins) {
        NetworkMessageGoodsInventoryUpdate message;
        message.Type = GoodsType::Loot;
        message.Inventory = {Coins(coins)};
        Goods.OnGoodsInventoryUpdate(message);
    }
    static GoodsItem Coins(int amount) { return LootItem{LootID::Coin, amount}; }
};

TEST_F(EconomyTest, PurchasesChangeTheClientsGoodsAtOnceAndTheServerCorrectsWrongAmounts) {
    EXPECT_FALSE(Goods.DoTransaction(Coins(1), {}));
    Tell(100);
    EXPECT_TRUE(Goods.DoTransaction(Coins(30), GoodsItem(GoodsType::Bait, 7, 10)));
    EXPECT_FALSE(Goods.DoTransaction(Coins(71), GoodsItem(GoodsType::Bait, 7, 10)));
    EXPECT_EQ(Goods.Get(GoodsType::Bait, 7).Amount, 10);
    Tell(70);
    EXPECT_EQ(Log.Text().find("delta"), std::string::npos); // client and server agree
    Tell(65);
    EXPECT_NE(Log.Text().find("delta of -5"), std::string::npos);
    EXPECT_EQ(Changes, "100(0) 70(-30) 70(0) 65(-5) ");
}

TEST_F(EconomyTest, TheClientIgnoresXPUpdatesFromTheServerAfterTheFirst) {
    PlayerLevelDatabase levels;
    ASSERT_TRUE(FromJson(R"({"_playerLevelConfig":[{"GameModeID":"adventure","Level":1,"XP":0},
        {"GameModeID":"adventure","Level":2,"XP":1},{"GameModeID":"adventure","Level":3,"XP":4}]})",
                         levels));
    PlayerLevelManager manager("adventure", levels);
    std::string reached;
    manager.Events().LevelUpEvent.Join(*this, [&](int level) { reached += std::to_string(level); });
    manager.AddXP(5); // ignored until the server has sent the XP
    EXPECT_FALSE(manager.IsXPSet());
    manager.Sync(1);
    manager.Sync(50);
    EXPECT_EQ(manager.GetLevel(), 2);
    EXPECT_EQ(manager.GetMissingXPToNextLevel(), 3);
    manager.AddXP(3);
    EXPECT_EQ(reached, "3");
}

TEST_F(EconomyTest, APromotionIsNotShownAgainBeforeItsCooldownEnds) {
    PlayerLevelDatabase levels;
    ASSERT_TRUE(FromJson(R"({"_playerLevelConfig":[{"GameModeID":"adventure","Level":1,"XP":0},
        {"GameModeID":"adventure","Level":2,"XP":5}]})",
                         levels));
    ScheduledPromoDatabase promos;
    ASSERT_TRUE(FromJson(R"({"_scheduledPromoConfig":[
        {"Id":"baitOffer","CooldownHours":24,"GameModeID":"adventure","LevelRequired":2}]})",
                         promos));
    PlayerLevelManager player("adventure", levels);
    auto isReady = [&](const char* mode) {
        return ScheduledPromoManager(promos, mode, player).IsReady(ScheduledPromoID::BaitOffer);
    };
    Preferences::DeleteKey("PromoProfiles");
    EXPECT_FALSE(isReady("adventure"));
    player.Sync(5);
    EXPECT_FALSE(isReady("tutorial"));
    EXPECT_TRUE(isReady("adventure"));
    ScheduledPromoManager(promos, "adventure", player).OnPromoSeen(ScheduledPromoID::BaitOffer);
    EXPECT_FALSE(isReady("adventure")); // not even in a new session
    for (auto [hoursAgo, ready] : {std::pair{23.9, false}, {24.1, true}, {-24., true}}) {
        DateTime seen = DateTime::UtcNow().AddSeconds(Clock::LocalOffset() - hoursAgo * 3600);
        Preferences::SetString("PromoProfiles", R"({"_serializedDict":[{"ID":"BaitOffer","_lastSeenTime":")" +
                                                    TimeUtil::Format(seen) + "\"}]}");
        EXPECT_EQ(isReady("adventure"), ready) << "The offer was last shown " << hoursAgo << " hours ago";
    }
}

}
}
