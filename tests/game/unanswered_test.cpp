// On a slow connection, players tap again before the first request has been answered. The second tap must not do
// anything more.

#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/ads/game_ads_controller.h"
#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/user_popups.h"
#include "backend/cloud/cloud_auth_helper.h"
#include "common/hashing.h"
#include "engine/device/secure_storage.h"
#include "fishing/fish_book/player_fish_book.h"
#include "gamedata/game_databases.h"
#include "protocol/chest_messages.h"
#include "protocol/web_socket_client.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "tests/server/faulty_proxy.h"

namespace tidewake {
namespace {

struct UnansweredTest : testing::Test {
    LogCapture Log;
    InProcessServer Server{0, AddressBehind(252)};
    FaultyProxy Rest{OwnAddress(), AddressBehind(252), 8080}, Sea{OwnAddress(), AddressBehind(252), 8090};
    ScriptedPlayer Player;
    Angler Fisher{Player};
    static constexpr double ONE_WAY = 0.6, LONG = 15; // seconds; connections that are silent for 20 are closed

    // Starts with plenty of money, and with these changes to the database.
    template<class Change> bool Begin(Change change) {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
        if (!Player.SignInAsGuest() || !Fisher.Begin()) return false;
        std::string uid = Player.Game()->PlayerUID();
        Player.End();
        PlayerTotals::Give(Server.Folder(), 10000);
        server::Store kept(Server.Folder() + "/server.db");
        kept.Change("UPDATE users SET last_stage = 'gameStageAdventure1'");
        change(kept, uid);
        Player.Begin();
        if (!Fisher.Begin() || !Fisher.TakeRewards()) return false;
        for (FaultyProxy* proxy : {&Rest, &Sea}) proxy->Delay(ONE_WAY);
        return true;
    }
    OrvelCanvas& Canvas() { return Fisher.Menus().Canvas(); }
    PlayerTotals Kept() { return PlayerTotals::Kept(Server.Folder()); }
    void TapTwice(Vec2 place, double silence = ONE_WAY) {
        Sea.Hold(true);
        Player.Tap(place);
        Player.Wait(silence);
        Player.Tap(place);
        Sea.Hold(false);
        Player.Wait(4 * ONE_WAY);
    }
};

struct UnansweredChestTest : UnansweredTest {
    // The first chest has this state. The others are locked, and one more waits for a free slot.
    bool BeginWith(SlotStatus first) {
        return Begin([&](server::Store& kept, const std::string& uid) {
            for (int slot = 0; slot < 4; ++slot)
                kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, ?, ?, ?, 0)",
                            {uid, slot, CRC::CRC16("chestRare"), int(slot ? SlotStatus::Locked : first)});
            kept.Change("INSERT INTO goods (uid, type, id, amount) VALUES (?, ?, ?, 1)",
                        {uid, int(GoodsType::Chest), CRC::CRC16("chestEpic")});
        });
    }
    void TapSlot(int index) {
        Player.Own().ForEachBelow<ChestSlotEntryWidget>([&](ChestSlotEntryWidget& entry) {
            if (entry.Slot().SlotIndex == index) _place = entry.GetScreenPosition();
        });
        Player.Tap(_place);
    }

private:
    Vec2 _place;
};

TEST_F(UnansweredChestTest, ADoubleTapOnAReadyChestDoesNotBuyTheNextChest) {
    ASSERT_TRUE(BeginWith(SlotStatus::Unlocked));
    PlayerTotals before = Kept();
    TapSlot(0);
    // Deliver an update that the server sent before it received the tap.
    PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    NetworkMessageChestSlotsStatusReply old;
    for (auto& [index, slot] : chests.GetSlots())
        old.States.push_back({.Status = slot.Status, .ChestHashedID = slot.Chest.ID});
    chests.UpdateStatus(old);
    TapSlot(0);
    Player.Wait(4 * ONE_WAY);
    EXPECT_EQ(Kept().Cash, before.Cash);
    EXPECT_EQ(Kept().Gear, before.Gear + 1);
    ASSERT_TRUE(Fisher.TakeRewards());
    TapSlot(0);
    EXPECT_TRUE(Player.FindButton("txt_chestSlotStartUnlock")); // the chest that waited for a free slot
}

TEST_F(UnansweredChestTest, TappingAChestAgainOnASlowConnectionDoesNotBuyTheNextChest) {
    ASSERT_TRUE(BeginWith(SlotStatus::Unlocked));
    PlayerTotals before = Kept();
    Sea.Hold(true);
    TapSlot(0);
    Player.Wait(LONG);
    TapSlot(0);
    Sea.Hold(false);
    Player.Wait(4 * ONE_WAY);
    EXPECT_EQ(Kept().Cash, before.Cash);
    EXPECT_EQ(Kept().Gear, before.Gear + 1);
}

TEST_F(UnansweredChestTest, UnlockingASecondChestTakesNoCashBeforeItsPriceIsShown) {
    ASSERT_TRUE(BeginWith(SlotStatus::Locked));
    int64_t cash = Kept().Cash;
    Sea.HoldAnswers(true);
    TapSlot(0);
    ASSERT_TRUE(Player.Tap("txt_chestSlotStartUnlock"));
    TapSlot(1);
    EXPECT_TRUE(Fisher.IsAtSea()); // nothing opens until the first request has been answered
    Player.Wait(10);
    TapSlot(1); // the client no longer waits for the reply
    EXPECT_TRUE(Player.FindButton("txt_chestSlotStartUnlock"));
    Sea.HoldAnswers(false);
    Player.Wait(1);
    ASSERT_TRUE(Player.Tap("txt_chestSlotStartUnlock"));
    Player.Wait(4 * ONE_WAY);
    EXPECT_EQ(Kept().Cash, cash);
    EXPECT_TRUE(Fisher.FindLabel("txt_chestSlotAlreadyInProgress")); // now the popup shows a price

    // While the player reads the popup, the first chest becomes ready.
    PlayerChestSlotsManager& chests = Player.Game()->Player().ChestSlotsManager();
    NetworkMessageChestSlotsStatusReply ready;
    for (auto& [index, slot] : chests.GetSlots())
        ready.States.push_back({.Status = index ? slot.Status : SlotStatus::Unlocked, .ChestHashedID = slot.Chest.ID});
    chests.UpdateStatus(ready);
    ASSERT_TRUE(Player.Tap("txt_chestSlotOpenNow"));
    EXPECT_TRUE(Player.FindButton("txt_chestSlotStartUnlock")); // the popup is open again; nothing unlocks yet
}

TEST_F(UnansweredChestTest, ThePlayerCanOpenASecondChestRightAfterTheFirst) {
    ASSERT_TRUE(Begin([](server::Store& kept, const std::string& uid) {
        auto rare = CRC::CRC16("chestRare");
        for (int slot = 0; slot < 4; ++slot)
            kept.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, ?, ?, ?, ?)",
                        {uid, slot, rare, int(slot ? SlotStatus::Locked : SlotStatus::Unlocking),
                         DateTime::UtcNow().UnixSeconds() + 36000});
        kept.Change("INSERT INTO goods (uid, type, id, amount) VALUES (?, ?, ?, 1)",
                    {uid, int(GoodsType::Chest), rare});
    }));
    TapSlot(1);
    ASSERT_TRUE(Player.Tap("txt_chestSlotOpenNow"));
    Player.Wait(3 * ONE_WAY);
    ASSERT_TRUE(Fisher.TakeRewards());
    TapSlot(2);
    EXPECT_TRUE(Player.FindButton("txt_chestSlotOpenNow"));
}

TEST_F(UnansweredTest, ADoubleTapLevelsUpAFishOnceAtTheShownPrice) {
    uint16_t sardine = CRC::CRC16("fishSardine");
    ASSERT_TRUE(Begin([&](server::Store& kept, const std::string& uid) {
        kept.Change("INSERT INTO fish_book (uid, species, scale, count, level) VALUES (?, ?, 100, 50, 0)",
                    {uid, sardine});
    }));
    GameContext& game = *Player.Game();
    PlayerFishBook& book = game.Player().FishBook();
    const FishConfig& fish = *game.Databases().FishDB().GetConfigByHashedId(sardine);
    Fisher.Menus().FishBookMenu().ShowFishBookMenu();
    dynamic_cast<FishBookMenuView&>(*Canvas().Peek()).FishClickedEvent.Raise(fish);
    Player.Wait(0.5);
    for (int level : {1, 2}) {
        int64_t coins = Kept().Coins;
        int price = book.GetUpgradeCost(fish)->Amount;
        game.ClientContext().SendRequestFishBook(); // the reply will be from before the upgrade
        Player.Wait(ONE_WAY);
        TapTwice(dynamic_cast<FishBookUpgradeMenuView&>(*Canvas().Peek()).UpgradeButton->GetScreenPosition(),
                 level == 1 ? ONE_WAY : LONG);
        EXPECT_EQ(book.GetByHashedId(sardine).Level, level);
        EXPECT_EQ(Kept().Coins, coins - price);
    }
}

TEST_F(UnansweredTest, ThePlayerCannotLevelUpTwoFishWithCoinsForOnlyOne) {
    int cost = Server.Tables().FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(0)->Amount;
    ASSERT_TRUE(Begin([cost](server::Store& kept, const std::string& uid) {
        kept.Change("UPDATE goods SET amount = ? WHERE type = ? AND id = ?",
                    {cost + 5, int(GoodsType::Loot), int(LootID::Coin)});
        for (const char* fish : {"fishSardine", "fishGoldfish"})
            kept.Change("INSERT INTO fish_book (uid, species, scale, count, level) VALUES (?, ?, 100, 50, 0)",
                        {uid, CRC::CRC16(fish)});
    }));
    auto offer = [&] { return Fisher.FindLabel("txt_upgradeFishButtonQuickLink"); };
    auto raise = [&] {
        Player.Wait(ONE_WAY);
        ASSERT_TRUE(offer());
        Fisher.Tap(*offer());
    };
    raise();
    EXPECT_FALSE(offer());

    // If the client shows more coins than the player has, the server refuses the upgrade, and the player can go on.
    Player.Game()->Player().GoodsManager().DoTransaction({}, GoodsItem(LootItem{LootID::Coin, cost}));
    raise();
    Player.Wait(4 * ONE_WAY);
    EXPECT_EQ(Kept().Coins, 5);
    EXPECT_FALSE(offer() || Fisher.Menus().FishBookMenu().AwaitsLevel());
}

TEST_F(UnansweredTest, ADoubleTapAddsOrRemovesAFriendOnce) {
    ASSERT_TRUE(Begin([](server::Store& kept, const std::string&) {
        kept.Change("INSERT INTO users (uid, name, first_login, last_login) VALUES ('ben', 'Ben', '', '')");
    }));
    SocialManager& social = Player.Game()->SocialManager();
    auto ben = std::make_shared<User>();
    ben->Uid = "ben";
    Canvas().Push(UserPopup::Create(Fisher.Menus(), ben));
    Player.Wait(1);
    for (const char* label : {"txt_userDetailsAddFriendButton", "txt_userDetailsRemoveFriendButton"}) {
        ASSERT_TRUE(Player.FindButton(label)) << "There is no button " << label;
        bool isAdded = !social.IsFriend("ben");
        TapTwice(Player.FindButton(label)->GetScreenPosition());
        EXPECT_EQ(social.IsFriend("ben"), isAdded);
        EXPECT_TRUE(dynamic_cast<UserPopup*>(Canvas().Peek())) << "Open view: " << Canvas().Peek()->TypeName();
    }

    // If the request is lost, the player sees an error, Ben is still a friend, and the same button works again.
    ASSERT_TRUE(Player.Tap("txt_userDetailsAddFriendButton"));
    Player.Wait(4 * ONE_WAY);
    Rest.Hold(true);
    ASSERT_TRUE(Player.Tap("txt_userDetailsRemoveFriendButton"));
    Player.Wait(6);
    Rest.Cut();
    Rest.Hold(false);
    EXPECT_TRUE(Player.WaitFor([&] { return Fisher.FindLabel("txt_errorCloudAuthConnectionTitle"); }, 2));
    Fisher.Dismiss();
    ASSERT_TRUE(Player.Tap("txt_userDetailsRemoveFriendButton"));
    Player.Wait(4 * ONE_WAY);
    EXPECT_FALSE(social.IsFriend("ben"));
    EXPECT_TRUE(Player.FindButton("txt_userDetailsAddFriendButton"));
}

TEST_F(UnansweredTest, APopupWaitsUntilThePlayerHasReeledInTheFishingLine) {
    ASSERT_TRUE(Begin([](server::Store& kept, const std::string&) {
        kept.Change("INSERT INTO users (uid, name, first_login, last_login) VALUES ('ben', 'Ben', '', '')");
    }));
    auto ben = std::make_shared<User>();
    ben->Uid = "ben";
    Canvas().Push(UserPopup::Create(Fisher.Menus(), ben));
    Player.Wait(1);
    Rest.Delay(1.5);
    ASSERT_TRUE(Player.Tap("txt_userReportButton") && Player.Tap("txt_userReportReasonCheating"));
    while (!Fisher.IsAtSea()) Canvas().Pop();
    Player.Swipe({200, 340}, {400, 500});
    // A strong fish may break the line. The popup then opens at once.
    EXPECT_FALSE(Player.WaitFor([&] { return !Fisher.IsAtSea() && Fisher.Boat().IsLineOut(); }, 5))
        << "Open view: " << Canvas().Peek()->TypeName();
    EXPECT_EQ(Fisher.Casts, 1);
    Fisher.WaitAtSea([&] { return !Fisher.IsAtSea(); }, true);
    Player.Wait(0.5);
    EXPECT_TRUE(Fisher.FindLabel("txt_userReportThanksTitle"));
}

struct UnansweredLinkTest : UnansweredTest {
    void Open() {
        Player.Tap(Fisher.Menus().HudView().PlayerInfo->Button->GetScreenPosition());
        ASSERT_TRUE(Player.Tap("txt_userAccountLinkButton"));
        Player.Wait(0.6);
    }
    bool IsRefused() { return Fisher.FindLabel("txt_userAccountLinkErrorTitle"); }
};

TEST_F(UnansweredLinkTest, ADoubleTapLinksAnAccountOnce) {
    ASSERT_TRUE(Begin([](server::Store&, const std::string&) {}));
    Open();
    TapTwice(Player.FindButton("txt_userAccountLinkPlayGames")->GetScreenPosition());
    EXPECT_FALSE(IsRefused());
    EXPECT_FALSE(CloudAuthHelper::IsCurrentUserAnonymous());
}

TEST_F(UnansweredLinkTest, ARefusedAccountLinkIsReportedEvenAfterTheMenuHasClosed) {
    SecureStorage::Set("PlayGames", "secret");
    ASSERT_TRUE(Begin([](server::Store& kept, const std::string&) {
        kept.Change("INSERT INTO providers (provider, key, uid) VALUES ('playgames', ?, 'ben')",
                    {Hashing::Sha256Hex("secret")});
    }));
    Open();
    ASSERT_TRUE(Player.Tap("txt_userAccountLinkPlayGames"));
    while (!Fisher.IsAtSea()) Canvas().Pop();
    Player.Wait(4 * ONE_WAY);
    EXPECT_TRUE(IsRefused());
}

TEST_F(UnansweredTest, AnAdOpensOnceIfRequestedTwiceAndClosesWhenTheGameSessionEnds) {
    ASSERT_TRUE(Begin([](server::Store&, const std::string&) {}));
    auto ask = [&] { Fisher.Menus().Ads().ShowPlacement("adPlacementShrimp", CRC::CRC16("productAdWatchShrimp")); };
    ask();
    ask();
    Player.Wait(2);
    auto isShown = [&] { return Fisher.FindLabel("txt_adSecondsLeft"); };
    EXPECT_TRUE(isShown() && !Player.FindButton("txt_adShowFailedOK"));
    Player.Own().GetBelow<WebSocketClient>()->Disconnect(DisconnectReason::ServerError);
    Player.Wait(12);
    // The ad has closed, because it can't bring a reward once the session has ended.
    EXPECT_FALSE(isShown() || Player.FindButton("txt_adClose"));
}
TEST_F(UnansweredTest, ANewSessionStartsIfTheOldOneEndsDuringAChangeOfStage) {
    ASSERT_TRUE(Begin([](server::Store&, const std::string&) {}));
    constexpr double ANSWERED = 2 * ONE_WAY + 0.2; // when the reply has come, and the screen turns black
    for (double seconds : {ONE_WAY, ANSWERED}) {
        SCOPED_TRACE("The session ends " + std::to_string(seconds) + " s after the change of stage began");
        Player.Game()->ConnectToGameStage("gameStageAdventure2");
        Player.Wait(seconds);
        Player.Own().GetBelow<WebSocketClient>()->Disconnect(DisconnectReason::OtherDevice);
        Player.Wait(5); // the next session has started below the message
        Weak<GameContext> next = Player.Game();
        ASSERT_TRUE(next.Live() && Player.Tap("txt_errorBrinehallOtherDeviceButton"));
        ASSERT_TRUE(Player.WaitFor([&] { return !next.Live() && Player.IsInRoom(); }, 20));
        Player.Wait(1);
    }
}

}
}
