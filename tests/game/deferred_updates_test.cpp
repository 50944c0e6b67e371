// On a slow connection, the server's updates lag behind what the player has done. These updates must not undo the
// player's actions, not even for a moment.

#include "economy/goods/player_bait_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_databases.h"
#include "protocol/session_messages.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/rewards/reward_reveal_view.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "tests/server/faulty_proxy.h"

namespace tidewake {
namespace {

struct DeferredUpdatesTest : testing::Test, Tracked {
    InProcessServer Server{0, AddressBehind(252)};
    FaultyProxy Rest{OwnAddress(), AddressBehind(252), 8080}, Sea{OwnAddress(), AddressBehind(252), 8090};
    ScriptedPlayer Player;
    Angler Fisher{Player};
    const uint16_t CHESTS_OPENED = CRC::CRC16("missionOpenChest");
    int BaitsAtOnce = 1; // the bait multiplier that the player has chosen
    uint64_t SpareRod = 0, Rod = 0, Hat = 0, Gloves = 0;

    void SetUp() override {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
        std::string uid = Player.Game()->PlayerUID();
        Player.End();
        Server.ChangePlayer(uid, [&](server::Profile& player, const GameDatabases&) {
            player.Exchange({}, GoodsItem(LootItem{LootID::Coin, 100000}));
            for (const char* fish : {"fishGoldfish", "fishSardine"}) player.ChangeFish({CRC::CRC16(fish), 1.1f, 50, 0});
            auto add = [&](const char* gear, const char* effect) {
                return player.AddKit({.GearHashedID = CRC::CRC16(gear), .Effects = {{CRC::CRC16(effect), 1}}});
            };
            SpareRod = add("rod2", "effectAttack1");
            Rod = add("rod3", "effectAttack2");
            Hat = add("hatRain", "effectCast1");
            Gloves = add("gloves2", "effectResistance1");
        });
        server::Store kept(Server.Folder() + "/server.db");
        kept.Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
        kept.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) VALUES (?, ?, 0, 0, 1)",
                    {uid, CHESTS_OPENED});
        kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, 0, ?, ?, 0)",
                    {uid, CRC::CRC16("chestRare"), int(SlotStatus::Unlocked)});
        Player.Begin();
        ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
        Sea.Delay(0.5);
    }

    KitManager& Kits() { return Player.Game()->KitManager(); }
    PlayerGoodsManager& Goods() { return Player.Game()->Player().GoodsManager(); }
    int LevelOf(const char* fish) { return Player.Game()->Player().FishBook().GetByHashedId(CRC::CRC16(fish)).Level; }
    MissionManager& Missions() { return Player.Game()->MissionManager(); }
    std::string ShownItems() {
        std::string all = std::to_string(Goods().GetLoot(LootID::Coin).Amount) + " coins, " +
                          std::to_string(Goods().Get(GoodsType::Bait, CRC::CRC16("baitSquid")).Amount) + " squid";
        for (auto& [id, kit] : Kits().GetInventory())
            all += ", " + kit->GearConfig().Id + " " + std::to_string(kit->GetLevel()) +
                   (kit->HasAttribute(KitAttributeFlag::Favorite) ? " locked" : "") +
                   (Kits().GetMyLoadout()->HasKit(*kit) ? " worn" : "");
        return all + " of " + std::to_string(Kits().OwnedCount()) +
               ", claimed: " + std::to_string(Missions().Get(CHESTS_OPENED)->RedeemedLevel) +
               ", baits per cast: " + std::to_string(BaitsAtOnce);
    }
};

TEST_F(DeferredUpdatesTest, DelayedServerUpdatesDoNotUndoThePlayersActions) {
    auto open = [&]<class View>(OrvelWidget& button, View*& view) {
        Fisher.Tap(button);
        Player.Wait(0.5);
        view = dynamic_cast<View*>(Fisher.Menus().Canvas().Peek());
        return view;
    };
    ChooseKitTypeMenuView* gear = nullptr;
    KitInventoryMenuView* rods = nullptr;
    ASSERT_TRUE(open(*Fisher.Menus().HudView().KitButton, gear));
    // Opening this list requests the player's rods. The reply arrives after a rod has been sold.
    ASSERT_TRUE(open(*gear->GetGearButton(GoodsType::Rod), rods));

    auto wear = [&](uint64_t kit) { Kits().GetMyLoadout()->ChangeKit(*Kits().Get(kit)); };
    auto sell = [&] {
        Kit& rod = *Kits().Get(SpareRod);
        Goods().DoTransaction({}, rod.GetSellReward());
        rod.Sell();
    };
    auto upgrade = [&] { Fisher.Tap(rods->GetUpgradeButton()); };
    auto lock = [&] { Kits().Get(Hat)->ToggleFavorite(); };
    auto claim = [&] {
        Missions().Sync(); // the server replies to this before it knows of the claim
        Missions().Redeem(*Missions().Get(CHESTS_OPENED));
    };
    auto buy = [&] {
        Fisher.Menus().Shop().BuyProduct(*Player.Game()->Databases().ProductDB().GetConfig("productBaitSquid"));
    };
    ClientContext& client = Player.Game()->ClientContext();
    const std::pair<const char*, std::function<void()>> actions[] = {
        {"selling a rod", sell},
        {"upgrading another rod", upgrade},
        {"upgrading it a second time", upgrade},
        {"upgrading it a third time", upgrade},
        {"locking a hat", lock},
        {"unlocking the hat", lock},
        {"locking the hat again", lock},
        {"claiming a mission", claim},
        {"buying bait", buy},
        {"buying bait again", buy},
        {"putting on a hat", [&] { wear(Hat); }},
        {"putting on a rod", [&] { wear(Rod); }},
        {"choosing five baits per cast", [&] { client.SendBaitMultiplierRequest(BaitsAtOnce = 5); }},
        {"putting on gloves", [&] { wear(Gloves); }},
    };
    std::string shown;
    Goods().Events().LootInventoryChangedEvent.Join(*this, [&](const LootItem&, int) {
        if (!shown.empty()) EXPECT_EQ(ShownItems(), shown); // nothing changes back, not even for a moment
    });
    auto change = [&] { return "A late update has changed\n" + shown + "\nto\n" + ShownItems(); };
    Player.Game()->Player().BaitManager().Events().BaitMultiplierChangedEvent.Join(
        *this, [&](int now) { EXPECT_EQ(now, BaitsAtOnce); });
    for (auto& [name, act] : actions) {
        SCOPED_TRACE(std::string("Action: ") + name);
        std::string before = ShownItems();
        shown = "";
        act();
        shown = ShownItems();
        EXPECT_NE(shown, before);
        EXPECT_FALSE(Player.WaitFor([&] { return ShownItems() != shown; }, 0.6)) << change();
    }
    EXPECT_FALSE(Player.WaitFor([&] { return ShownItems() != shown; }, 7)) << change();

    Sea.Delay(0);
    // After a restart, the client shows what the server has stored.
    Player.StartAgain();
    ASSERT_TRUE(Fisher.Begin() && Fisher.TakeRewards());
    EXPECT_EQ(ShownItems(), shown);
    EXPECT_EQ(Player.Game()->Player().BaitManager().BaitMultiplier(), BaitsAtOnce);
}

TEST_F(DeferredUpdatesTest, AChestOpensWithoutWaitingForFishUpgradesToFinish) {
    auto before = Kits().GetInventory();
    ClientContext& client = Player.Game()->ClientContext();
    client.SendChestSlotOpenRequest(0);
    for (const char* fish : {"fishGoldfish", "fishSardine"}) { // each reply arrives after the next request was sent
        Player.Wait(0.5);
        client.SendFishUpgrade(CRC::CRC16(fish));
    }
    Player.Wait(0.9);
    auto* chest = dynamic_cast<RewardRevealView*>(Fisher.Menus().Canvas().Peek());
    ASSERT_TRUE(chest);
    EXPECT_EQ(LevelOf("fishGoldfish"), 0);
    EXPECT_TRUE(Player.WaitFor([&] { return LevelOf("fishSardine") == 1; }, 1));
    EXPECT_EQ(LevelOf("fishGoldfish"), 1);

    std::string title = "nothing";
    for (auto& [id, kit] : Kits().GetInventory())
        if (!before.contains(id)) title = kit->GearConfig().TitleId();
    bool isShown = false;
    chest->Object().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) { isShown |= label.GetText() == title; });
    EXPECT_TRUE(isShown) << "The chest's screen does not show " << title;
}

// If an upgrade were undone, the next one would show an old price.
TEST_F(DeferredUpdatesTest, TheReplyToTheFirstUpgradeDoesNotUndoLaterUpgrades) {
    Kit& rod = *Kits().Get(Rod);
    for (int step = 1; step <= 3; ++step) {
        rod.Upgrade();
        Player.Wait(0.7);
        if (step == 2) Sea.HoldAnswers(true); // by now, only the reply to the first upgrade has arrived
    }
    Player.Wait(7);
    EXPECT_EQ(rod.GetLevel(), 4);
}

TEST_F(DeferredUpdatesTest, FishUpgradesAreShownEvenIfTheServerDoesNotAnswerPings) {
    // Older servers don't answer pings. To simulate such a server, turn its pongs into pings, which the client ignores.
    Sea.Rewrite([](std::string& words) {
        ByteWriter ping;
        NetworkMessagePing{.PingSequence = 1}.Write(ping);
        std::vector<uint8_t> bytes = ping.Take();
        std::string pong(bytes.begin(), bytes.begin() + 8); // without the sequence number
        pong[0] = char(NetworkMessageType::Pong);
        for (size_t at; (at = words.find(pong)) != std::string::npos;) words[at] = bytes[0];
    });
    auto raise = [&](int level, double seconds) {
        Player.Game()->ClientContext().SendFishUpgrade(CRC::CRC16("fishGoldfish"));
        return Player.WaitFor([&] { return LevelOf("fishGoldfish") == level; }, seconds);
    };
    EXPECT_FALSE(raise(1, 4));
    EXPECT_TRUE(Player.WaitFor([&] { return LevelOf("fishGoldfish") == 1; }, 3));
    // Now the client knows that no pongs come.
    for (int level : {2, 3}) EXPECT_TRUE(raise(level, 1.5)) << "Level " << level << " appears late";
}

}
}
