// Taps every button that sends a request, on a slow connection. Tapping it twice does the same as tapping it once,
// unless the player could see what the second tap would do. Players never pay a price that was not shown, and in the
// end the client shows what the servers have stored.

#include "accounts_services/account/user_account_menu.h"
#include "accounts_services/friends/social_manager.h"
#include "accounts_services/friends/user_popups.h"
#include "accounts_services/friends/widget_user_compact.h"
#include "app/shell/backend_context.h"
#include "economy/inbox/inbox_menu.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "gamedata/game_databases.h"
#include "hud/stages/choose_game_stage_menu.h"
#include "hud/stages/widget_game_stage_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "rewards_inventory/bait/inventory_goods_view.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "server/game/player.h"
#include "tests/game/angler.h"
#include "tests/game/player_snapshot.h"
#include "tests/server/faulty_proxy.h"

namespace tidewake {
namespace {

// Seconds that a tap takes, that the connection takes each way, and that a player needs to read a price
constexpr double TAP = 0.15, DELAY = 0.6, READING_TIME = 0.45;

struct Button {
    const char* Name;
    std::function<OrvelWidget*(class EveryButtonTest&)> Find; // opens the screen and returns the button, or null
    bool IsRepeatable = false;                                // a second tap may repeat the action or undo it
    std::optional<server::Query> Change = {};                 // applied to the saved game before each attempt
    friend std::ostream& operator<<(std::ostream& to, const Button& button) { return to << button.Name; }
};

// Restores the same saved game before each attempt to press the button.
class EveryButtonTest : public testing::TestWithParam<Button> {
public:
    static constexpr const char *STRANGER = "stranger", *FRIEND = "friend01";

    LogCapture Log;
    InProcessServer Server{0, AddressBehind(252)};
    FaultyProxy Rest{OwnAddress(), AddressBehind(252), 8080}, Sea{OwnAddress(), AddressBehind(252), 8090};
    ScriptedPlayer Player;
    Angler Fisher{Player};

    GameMenuContext& Menus() { return Fisher.Menus(); }
    GameContext& Game() { return *Player.Game(); }

    OrvelButton* Find(const std::string& text) { // waits for the button with this text
        OrvelButton* found = nullptr;
        WaitFor([&] {
            found = nullptr;
            Player.Own().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
                if (label.GetText() != text || !label.IsVisible()) return;
                OrvelWidget* around = &label;
                while (around && !dynamic_cast<OrvelButton*>(around)) around = around->Parent();
                if (around && around->IsInteractable()) found = static_cast<OrvelButton*>(around);
            });
            return found;
        });
        return found;
    }
    // Returns the widget of this type with this index in the view on top, or null.
    template<class Widget> Widget* FindA(size_t place = 0) {
        std::vector<Widget*> found;
        bool isThere = WaitFor([&] {
            found.clear();
            Menus().Canvas().Peek()->Object().template ForEachBelow<Widget>([&](Widget& one) {
                if (one.IsVisible() && one.IsInteractable()) found.push_back(&one);
            });
            return found.size() > place;
        });
        return isThere ? found[place] : nullptr;
    }
    // Taps a widget, and returns the button with this text that appears then.
    OrvelButton* FindAfter(OrvelWidget* tapped, const std::string& text) {
        if (!tapped) return nullptr;
        Vec2 place = tapped->GetScreenPosition(); // every tap hits this place, even if the widget is gone
        for (int i = 0; i < (_tapsTwice ? 2 : 1); ++i) Player.Tap(place);
        return Find(text);
    }

protected:
    void SetUp() override {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
        ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin() && Fisher.TakeRewards());
        _uid = Game().PlayerUID();
        Player.End();
        Server.End();
        FillSavedGame();
        std::filesystem::remove(Files::DataFolder() + "/preferences.json"); // start with default settings
        Preferences::Reload();
        std::string now = TimeUtil::Format(DateTime::UtcNow().AddSeconds(Clock::LocalOffset()));
        Preferences::SetString("PromoProfiles",
                               R"({"_serializedDict":[{"ID":"BaitOffer","_lastSeenTime":")" + now + "\"}]}");
        Preferences::Commit();
        std::filesystem::copy(Files::DataFolder(), _saved, std::filesystem::copy_options::recursive);
    }
    void TearDown() override { std::filesystem::remove_all(_saved); }

    struct Outcome {
        PlayerSnapshot Before, After; // as the servers have stored them
        std::string Seen;             // the texts on the button that was tapped last, if there was time to read them
        int Paid(LootID loot) const {
            std::string money = "goods " + std::to_string(int(GoodsType::Loot)) + " " + std::to_string(int(loot));
            return Before.empty() ? 0 : std::stoi(Before.at(money)) - std::stoi(After.at(money));
        }
    };
    // Checks that the last tap cost nothing, or a price that was shown on its button.
    testing::AssertionResult ShowedItsPrice(const Outcome& tapped, const Outcome& before) {
        for (LootID loot : {LootID::Coin, LootID::Cash}) {
            int paid = tapped.Paid(loot) - before.Paid(loot);
            std::string price = MenuGoodsCostHelper::CostToString(LootItem{loot, paid}, Menus());
            if (paid > 0 && tapped.Seen.find(price) == price.npos)
                return testing::AssertionFailure()
                       << "The tap cost " << price << ", but its button showed " << tapped.Seen;
        }
        return testing::AssertionSuccess();
    }
    Outcome TapButton(int taps, double apart = 0) {
        Open();
        // If true, the buttons that lead to the tested one are tapped twice, too.
        _tapsTwice = taps > 1 && apart < READING_TIME;
        Outcome outcome{.Before = KeptAndSent()};
        OrvelWidget* button = GetParam().Find(*this);
        if (!button) throw std::runtime_error("The tested button was not found");
        Vec2 place = button->GetScreenPosition();
        for (int i = 0; i < taps; ++i) {
            if (i) Player.Wait(apart - TAP);
            outcome.Seen = i && _tapsTwice ? "nothing that the player had time to read" : TextsAt(place);
            Player.Tap(place);
        }
        Player.Wait(1);
        if (Fisher.FindLabel("txt_adSecondsLeft")) Player.Tap("txt_adClose"); // the reward comes when the ad has ended
        Player.Wait(2);
        SetDelay(0);
        Player.Wait(1);
        outcome.After = KeptAndSent();
        ReturnToSea();
        std::string difference;
        auto agree = [&] {
            if (Player.Game()) difference = Kept().Changes(PlayerSnapshot::Shown(Game(), _newestGear));
            return Player.Game() && difference.empty();
        };
        EXPECT_TRUE(Player.WaitFor(agree, 5))
            << "After " << taps << " taps, the client does not show what the servers have stored:" << difference;
        return outcome;
    }

private:
    // Once the condition holds, also waits until new widgets are laid out and take touches.
    template<class Condition> bool WaitFor(Condition condition) {
        if (Player.WaitFor(condition, 5)) Player.Wait(READING_TIME);
        return condition();
    }
    void SetDelay(double seconds) { // delays HTTP requests and the game connection, in each direction
        for (FaultyProxy* proxy : {&Rest, &Sea}) proxy->Delay(seconds);
    }

    void FillSavedGame() {
        Server.ChangePlayer(_uid, [&](server::Profile& mine, const GameDatabases& tables) {
            GoodsInventory goods({LootItem{LootID::Coin, 50000}, LootItem{LootID::Cash, 500},
                                  GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1)});
            for (const BaitConfig& bait : tables.BaitDB().GetConfigs())
                if (!bait.IsInfinite) goods.Add({GoodsType::Bait, bait.HashedId(), 20});
            for (const PowerUpConfig& powerUp : tables.PowerUpDB().GetConfigs())
                goods.Add({GoodsType::PowerUp, powerUp.HashedId(), 5});
            goods.Add({GoodsType::Chest, CRC::CRC16("chestRare"), 1}); // all slots are full: this chest waits
            mine.Exchange({}, goods);
            mine.SetBait(CRC::CRC16("baitShrimp"));
            for (auto& id : tables.FishFilterDB().GetConfig("fishFilterAdventure1")->FishIDs)
                mine.ChangeFish({CRC::CRC16(id), 1.2f, 100, 0});
            // Add the best costume. Otherwise, a better costume from a chest could change the effects of the player's
            // characters.
            mine.AddKit({.GearHashedID = CRC::CRC16("fisherDragon"), .Effects = {{CRC::CRC16("effectSell5"), 5}}});
            for (int i = 0; i < 3; ++i) {
                NetworkKitData rod = *mine.Kit(mine.Loadout()[GoodsType::Rod]);
                rod.Attributes = KitAttributeFlag::New;
                _newestGear = mine.AddKit(rod);
            }
        });
        server::Store store(Server.Folder() + "/server.db");
        store.Change("UPDATE users SET xp = 2000, last_stage = 'gameStageAdventure1'");
        for (const char* other : {STRANGER, FRIEND})
            store.Change("INSERT INTO users (uid, name, first_login, last_login) SELECT ?1, ?1, first_login, "
                         "last_login FROM users WHERE uid = ?2",
                         {other, _uid});
        store.Change("INSERT INTO friends (uid, friend, is_chosen) VALUES (?1, ?2, 1), (?2, ?1, 1)", {_uid, FRIEND});
        store.Change("INSERT INTO missions (uid, mission, day, redeemed, progress) VALUES (?, ?, 0, 0, 20)",
                     {_uid, CRC::CRC16("missionOpenChest")});
        for (int i = 0; i < 2; ++i)
            server::Player::SendMail(store, _uid, "txt_mailPrize", GoodsItem(LootItem{LootID::Cash, 5}));
        int64_t soon = DateTime::UtcNow().UnixSeconds() + 1670;
        auto chest = [&](int slot, SlotStatus status, const char* id) {
            store.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, ?, ?, ?, ?) ON "
                         "CONFLICT DO UPDATE SET chest = excluded.chest, status = excluded.status, "
                         "unlock_time = excluded.unlock_time",
                         {_uid, slot, CRC::CRC16(id), int(status), status == SlotStatus::Unlocking ? soon : 0});
        };
        chest(0, SlotStatus::Unlocking, "chestEpic");
        chest(1, SlotStatus::Locked, "chestRare");
        chest(2, SlotStatus::Unlocked, "chestCommon");
        chest(3, SlotStatus::Locked, "chestEpic");
    }
    void Open() {
        Player.End();
        Server.End();
        std::filesystem::remove_all(Files::DataFolder());
        std::filesystem::copy(_saved, Files::DataFolder(), std::filesystem::copy_options::recursive);
        Preferences::Reload();
        if (GetParam().Change) server::Store(Server.Folder() + "/server.db").Change(*GetParam().Change);
        Server.Start();
        Player.Begin();
        if (!Fisher.Begin() || !Fisher.TakeRewards())
            throw std::runtime_error("The player does not get to the sea\n" + Log.Text());
        Player.Wait(1);
        SetDelay(DELAY);
    }
    void ReturnToSea() { // closes whatever has opened, until nothing covers the sea
        auto isThere = [&] { return Player.Game() && Fisher.IsAtSea() && Game().RewardManager().IsIdle(); };
        bool isBack = Player.WaitFor([&] {
            if (isThere()) return true;
            if (!Player.Game() || Fisher.IsAtSea() || Fisher.AcceptOrCloseView()) return false;
            Weak<OrvelView> open = Menus().Canvas().Peek();
            Fisher.Dismiss();
            if (Player.Game() && Menus().Canvas().Peek() == open && Game().RewardManager().IsIdle())
                Menus().Canvas().Pop(); // a tap outside this view doesn't close it
            return false;
        });
        if (!isBack) throw std::runtime_error("The views that have opened cannot be closed");
    }
    std::string TextsAt(Vec2 place) { // the texts on all buttons at this place
        std::string texts;
        Player.Own().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
            if (!button.IsVisible() || !button.ScreenPositionIsInZone(place)) return;
            button.Object().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
                if (label.GetTextRenderer()) texts += label.GetTextRenderer()->GetTextMesh().Text() + "\n";
            });
        });
        return texts;
    }

    PlayerSnapshot KeptAndSent() { // what the servers have stored, including what no screen shows
        PlayerSnapshot all = Kept();
        server::Store store(Server.Folder() + "/server.db");
        auto rows = store.Select("SELECT (SELECT SUM(xp) FROM owed_xp), (SELECT COUNT(*) FROM push_messages), "
                                 "(SELECT COUNT(*) FROM feedback), (SELECT COUNT(*) FROM reports)");
        all["sent"] = rows[0].Text(0) + " XP for the next catch, " + rows[0].Text(1) + " invitations, " +
                      rows[0].Text(2) + " pieces of feedback, " + rows[0].Text(3) + " reports";
        return all;
    }
    PlayerSnapshot Kept() { return PlayerSnapshot::Kept(Server.Folder(), _uid, _newestGear); }

    std::string _uid, _saved = Files::DataFolder() + "-saved";
    uint64_t _newestGear = 0; // the highest id of gear in the saved game
    bool _tapsTwice = false;
};

std::string Price(EveryButtonTest& test, const char* product) { // a product's price, as shown on its button
    return MenuGoodsCostHelper::CostToString(test.Game().Databases().ProductDB().GetConfig(product)->Cost,
                                             test.Menus());
}
OrvelWidget* FindInventoryButton(EveryButtonTest& test, GoodsType type, const char* id, const char* button = nullptr) {
    GameMenuContext& menus = test.Menus();
    type == GoodsType::Bait ? menus.GearMenu().ShowBaitInventory() : menus.GearMenu().ShowPowerUpInventory();
    test.FindA<OrvelScroller>();
    test.Fisher.Tap(*dynamic_cast<InventoryGoodsView&>(*menus.Canvas().Peek()).GetGoodsWidget(CRC::CRC16(id)));
    if (button) return test.Find(button);
    const ProductConfig& product =
        *test.Game().Databases().ProductDB().GetConfigByRewardGoodsTypeAndID(type, CRC::CRC16(id));
    return test.Find(WidgetGoodsHelper::GetBuyText(menus, false, product));
}
// Finds the button with this text for a rod that isn't equipped. If "button" is null, finds the rod's own entry.
OrvelWidget* FindRodButton(EveryButtonTest& test, const char* button) {
    test.Menus().KitMenu().ShowChooseKitTypeMenu();
    test.Fisher.Tap(*test.FindA<KitInventoryButton>());
    OrvelWidget* rod = test.FindA<KitInventoryButton>(1);
    return button ? test.FindAfter(rod, button) : rod;
}
OrvelWidget* FindChestButton(EveryButtonTest& test, int slot, const char* button = nullptr) {
    ChestSlotEntryWidget* found = nullptr;
    test.Player.Own().ForEachBelow<ChestSlotEntryWidget>([&](ChestSlotEntryWidget& chest) {
        if (chest.Slot().SlotIndex == slot) found = &chest;
    });
    return button ? test.FindAfter(found, button) : found;
}
// Opens the popup about this player, and finds the button with this text.
OrvelWidget* FindUserPopupButton(EveryButtonTest& test, const char* uid, const char* button) {
    std::shared_ptr<User> user;
    test.Player.WaitFor([&] { return bool(user = test.Game().SocialManager().GetPublicUser(uid)); }, 5);
    test.Menus().Canvas().Push(UserPopup::Create(test.Menus(), user));
    return test.Find(button);
}
OrvelWidget* FindFriendButton(EveryButtonTest& test, const char* button) {
    test.Fisher.Tap(*test.Menus().HudView().AvatarsTray->FriendButton);
    return test.FindAfter(test.FindA<WidgetUserCompact>(), button);
}
OrvelWidget* FindLinkButton(EveryButtonTest& test, const char* link) {
    test.Menus().Canvas().Push(UserAccountMenuView::Create(test.Menus()));
    return test.FindAfter(test.Find("txt_userAccountLinkButton"), link);
}
constexpr server::Query LOCK_UNLOCKING_CHEST = "UPDATE chest_slots SET status = 1 WHERE status = 3";

const Button BUTTONS[] = {
    // The shop and the inventory
    {"BuyBaitInTheShop",
     [](EveryButtonTest& test) {
         test.Menus().Shop().Show(ShopTab::Bait);
         return test.FindAfter(test.Find(Price(test, "productBaitSquid")), "txt_shopConfirmationButton");
     }},
    {"BuyGearInTheShop",
     [](EveryButtonTest& test) {
         test.Menus().Shop().Show(ShopTab::Gear);
         std::string price = Price(test, "productKitUncommon1");
         return test.FindAfter(test.Find(price),
                               test.Game().Localization().GetString("txt_shopConfirmationButton", {price}));
     }},
    {"WatchAnAdForGear",
     [](EveryButtonTest& test) {
         test.Menus().Shop().Show(ShopTab::Gear);
         return test.Find(Price(test, ProductDatabase::AdWatchGearOfferID));
     }},
    {"BuyBaitInTheInventory",
     [](EveryButtonTest& test) { return FindInventoryButton(test, GoodsType::Bait, "baitSquid"); }, true},
    {"BuyBaitInTheOutOfBaitPopup",
     [](EveryButtonTest& test) {
         const ProductConfig* offer = test.Game().Databases().ProductDB().GetConfig("productShrimpOffer");
         OutOfBaitPopup::Show(test.Menus(), {offer}, [] {});
         test.Player.Wait(1.1); // the popup ignores touches at first
         return test.Find(Price(test, "productShrimpOffer"));
     },
     true},
    {"BuyMissingCoins",
     [](EveryButtonTest& test) {
         test.Menus().Shop().OnMissingGoods(GoodsItem(LootItem{LootID::Coin, 55000}));
         return test.Find(Price(test, "productCoin2"));
     }},
    {"BuyAPowerUp",
     [](EveryButtonTest& test) { return FindInventoryButton(test, GoodsType::PowerUp, "powerKillAllFishRare"); }, true},
    {"UseAPowerUp",
     [](EveryButtonTest& test) {
         return FindInventoryButton(test, GoodsType::PowerUp, "powerKillAllFishRare", "txt_powerUpInventoryUse");
     }},
    {"EquipBait",
     [](EveryButtonTest& test) { return FindInventoryButton(test, GoodsType::Bait, "baitSquid", "txt_equipGoods"); }},
    {"ChooseABaitMultiplier", [](EveryButtonTest& test) { return test.FindAfter(test.Find("X1"), "X2"); }},

    // Gear and fish
    {"UpgradeGear", [](EveryButtonTest& test) { return FindRodButton(test, "txt_kitInventoryUpgrade"); }, true},
    {"EquipGear", [](EveryButtonTest& test) { return FindRodButton(test, "txt_kitInventoryEquip"); }},
    {"SellGear",
     [](EveryButtonTest& test) {
         OrvelWidget* sell = FindRodButton(test, "txt_kitInventorySell");
         GoodsItem reward = test.FindA<KitInventoryButton>(1)->Kit->GetSellReward();
         std::string price = "+" + MenuGoodsCostHelper::CostToString(reward, test.Menus());
         return test.FindAfter(sell, test.Game().Localization().GetString("txt_kitInventorySell", {price}));
     }},
    {"SelectNewGear", [](EveryButtonTest& test) { return FindRodButton(test, nullptr); }},
    {"LockGear",
     [](EveryButtonTest& test) {
         FindRodButton(test, "txt_kitInventoryEquip");
         return test.FindA<KitInventoryDetailsBoxWidget>()->FavoriteButton;
     },
     true},
    {"LevelUpAFishAtSea", [](EveryButtonTest& test) { return test.Find("txt_upgradeFishButtonQuickLink"); }, true},
    {"LevelUpAFishInTheFishBook",
     [](EveryButtonTest& test) {
         // Makes the client request the book again.
         test.Game().Player().FishBook().OnFishCaught({CRC::CRC16("fishPuffer"), 1, 0});
         test.Menus().FishBookMenu().ShowFishBookMenu();
         test.FindA<OrvelScroller>();
         OrvelWidget* fish = dynamic_cast<FishBookMenuView&>(*test.Menus().Canvas().Peek()).GetUpgradableFishWidget();
         return test.FindAfter(fish, "txt_upgradeFishButton");
     },
     true},
    {"ClaimACollectionReward",
     [](EveryButtonTest& test) {
         test.Menus().FishBookMenu().ShowFishBookMenu();
         test.FindA<OrvelScroller>();
         OrvelWidget* claim = nullptr; // the button that the list has scrolled into view
         test.Player.Own().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
             if (label.GetText() != "txt_fishBookNextReward") return;
             OrvelWidget* button = label.Parent()->GetChilds().back();
             float y = button->GetScreenPosition().Y;
             if (button->IsInteractable() && y > 150 && y < 800) claim = button;
         });
         return claim;
     },
     true},

    // Chests, mail and missions
    {"OpenAReadyChest", [](EveryButtonTest& test) { return FindChestButton(test, 2); }},
    {"OpenAnUnlockingChest", [](EveryButtonTest& test) { return FindChestButton(test, 0, "txt_chestSlotOpenNow"); }},
    {"OpenALockedChest", [](EveryButtonTest& test) { return FindChestButton(test, 3, "txt_chestSlotOpenNow"); }},
    {"UnlockAChest", [](EveryButtonTest& test) { return FindChestButton(test, 1, "txt_chestSlotStartUnlock"); }, false,
     LOCK_UNLOCKING_CHEST},
    {"QueueAChest", [](EveryButtonTest& test) { return FindChestButton(test, 3, "txt_chestSlotQueueButton"); }},
    {"WatchAnAdForAChest",
     [](EveryButtonTest& test) { return FindChestButton(test, 1, "txt_chestSlotWatchAdsButton"); }},
    {"OpenAMail",
     [](EveryButtonTest& test) {
         InboxMenuView::Show(test.Menus());
         return test.Find("txt_inboxMessageOpen");
     },
     true},
    {"ClaimAMission",
     [](EveryButtonTest& test) {
         MissionMenuView::Show(test.Menus());
         return test.Find("txt_missionMenuRewardClaim");
     },
     true},

    // Players and stages
    {"AddAFriendInTheUserPopup",
     [](EveryButtonTest& test) {
         return FindUserPopupButton(test, EveryButtonTest::STRANGER, "txt_userDetailsAddFriendButton");
     }},
    {"RemoveAFriendInTheUserPopup",
     [](EveryButtonTest& test) {
         return FindUserPopupButton(test, EveryButtonTest::FRIEND, "txt_userDetailsRemoveFriendButton");
     }},
    {"ReportAPlayer",
     [](EveryButtonTest& test) {
         return test.FindAfter(FindUserPopupButton(test, EveryButtonTest::STRANGER, "txt_userReportButton"),
                               "txt_userReportReasonCheating");
     }},
    {"AddAFriendByCode",
     [](EveryButtonTest& test) {
         test.Fisher.Tap(*test.Menus().HudView().AvatarsTray->FriendButton);
         test.FindAfter(test.Find("txt_friendsAddButton"), "txt_continue");
         DeviceInput::Type(EveryButtonTest::STRANGER);
         return test.Find("txt_continue");
     }},
    {"RemoveAFriendInTheFriendList",
     [](EveryButtonTest& test) {
         return test.FindAfter(FindFriendButton(test, "txt_friendRemoveConfirmationButton"),
                               "txt_friendRemoveConfirmationButton");
     }},
    {"InviteAFriend", [](EveryButtonTest& test) { return FindFriendButton(test, "txt_friendInvite"); }},
    {"ChangeTheName",
     [](EveryButtonTest& test) {
         test.Menus().Canvas().Push(UserAccountMenuView::Create(test.Menus()));
         test.FindAfter(test.FindA<OrvelButton>(), "txt_editUserNameButton");
         test.Fisher.Tap(*test.FindA<OrvelTextField>());
         DeviceInput::Type("Annabel");
         return test.Find("txt_editUserNameButton");
     }},
    {"LinkPlayGames", [](EveryButtonTest& test) { return FindLinkButton(test, "txt_userAccountLinkPlayGames"); }},
    {"LinkAnEmail",
     [](EveryButtonTest& test) {
         test.FindAfter(FindLinkButton(test, "txt_userAccountLinkEmail"), "txt_continue");
         DeviceInput::Type("ann@sea.example");
         return test.Find("txt_continue");
     }},
    {"GoToAnotherStage",
     [](EveryButtonTest& test) {
         test.Menus().Canvas().Push(ChooseGameStageMenuView::Create(test.Menus()));
         return test.FindA<WidgetLocationButton>(1); // the second stage
     }},
    {"SendFeedback",
     [](EveryButtonTest& test) {
         return test.FindAfter(test.Menus().HudView().FeedbackButton, "txt_feedbackSentimentHappy");
     }},
};

TEST_P(EveryButtonTest, AnAccidentalSecondTapDoesNotRepeatTheButtonsAction) {
    const Outcome none, once = TapButton(1);
    ASSERT_FALSE(once.After == once.Before) << "One tap on the button changes nothing on the servers";
    EXPECT_TRUE(ShowedItsPrice(once, none));
    for (double apart : {TAP, 0.8, 1.5}) { // at once, before the reply arrives, and just after it
        SCOPED_TRACE("Second tap after " + std::to_string(apart) + " s");
        const Outcome twice = TapButton(2, apart);
        if (!GetParam().IsRepeatable)
            EXPECT_TRUE(twice.After == once.After)
                << "The second tap changes the result:" << once.After.Changes(twice.After);
        EXPECT_TRUE(ShowedItsPrice(twice, once));
    }
}

TEST(EveryButtonBeforeTheGameTest, DoubleTapsCreateOnlyOneAccount) {
    const std::string GUEST = "txt_registrationLoginGuest", SUBMIT = "txt_registrationSubmit";
    for (const std::string& button : {GUEST, SUBMIT})
        for (double apart : {TAP, 0.8}) {
            SCOPED_TRACE("Second tap on " + button + " after " + std::to_string(apart) + " s");
            InProcessServer server{0, AddressBehind(252)};
            FaultyProxy rest{OwnAddress(), AddressBehind(252), 8080}, sea{OwnAddress(), AddressBehind(252), 8090};
            for (FaultyProxy* proxy : {&rest, &sea}) {
                server.Others.push_back([proxy] { return proxy->RunReady(); });
                proxy->Delay(DELAY);
            }
            ScriptedPlayer player;
            if (button == SUBMIT) ASSERT_TRUE(player.Tap(GUEST));
            ASSERT_TRUE(player.WaitFor([&] { return player.FindButton(button); }));
            player.Wait(0.6);
            Vec2 place = player.FindButton(button)->GetScreenPosition();
            player.Tap(place);
            player.Wait(apart - TAP);
            player.Tap(place);
            ASSERT_TRUE(player.WaitFor([&] { return player.IsInRoom() || player.FindButton(SUBMIT); }));
            if (!player.IsInRoom()) ASSERT_TRUE(player.Tap(SUBMIT));
            ASSERT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
            player.Wait(3);
            auto users = server::Store(server.Folder() + "/server.db").Select("SELECT uid, name FROM users");
            ASSERT_EQ(users.size(), 1u);
            EXPECT_EQ(users[0].Text(0), player.Game()->PlayerUID());
            EXPECT_EQ(users[0].Text(1), player.Game()->Backend().CurrentUser()->PlayerName);
        }
}

INSTANTIATE_TEST_SUITE_P(, EveryButtonTest, testing::ValuesIn(BUTTONS),
                         [](const testing::TestParamInfo<Button>& info) { return info.param.Name; });

}
}
