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
constexpr double TAP = 0.15, DELAY = 0.6, A_GLANCE = 0.45;

struct Button {
    const char* Name;
    std::function<OrvelWidget*(class Hand&)> Find; // opens the screen and returns the button, or null
    bool CanBeMeantTwice = false;                  // a second tap may repeat the action or undo it
    std::optional<server::Query> Change = {};      // applied to the saved game before each attempt
    friend std::ostream& operator<<(std::ostream& to, const Button& button) { return to << button.Name; }
};

// Restores the same saved game before each attempt to press the button.
class Hand : public testing::TestWithParam<Button> {
public:
    static constexpr const char *STRANGER = "stranger", *FRIEND = "friend01";

    LogCapture Log;
    InProcessServer Server{0, AddressBehind(252)};
    FaultyProxy Rest{OwnAddress(), AddressBehind(252), 8080}, Sea{OwnAddress(), AddressBehind(252), 8090};
    ScriptedPlayer Player;
    Angler Finger{Player};

    GameMenuContext& Menus() { return Finger.Menus(); }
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
    OrvelButton* FindAfter(OrvelWidget* touched, const std::string& text) {
        if (!touched) return nullptr;
        Vec2 place = touched->GetScreenPosition(); // every tap hits this place, even if the widget is gone
        for (int i = 0; i < (_tapsTwice ? 2 : 1); ++i) Player.Tap(place);
        return Find(text);
    }

protected:
    void SetUp() override {
        for (FaultyProxy* proxy : {&Rest, &Sea}) Server.Others.push_back([proxy] { return proxy->RunReady(); });
        ASSERT_TRUE(Player.SignInAsGuest() && Finger.Begin() && Finger.TakeRewards());
        _uid = Game().PlayerUID();
        Player.End();
        Server.End();
        FillBooks();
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
    testing::AssertionResult ShowedItsPrice(const Outcome& touched, const Outcome& before) {
        for (LootID loot : {LootID::Coin, LootID::Cash}) {
            int paid = touched.Paid(loot) - before.Paid(loot);
            std::string price = MenuGoodsCostHelper::CostToString(LootItem{loot, paid}, Menus());
            if (paid > 0 && touched.Seen.find(price) == price.npos)
                return testing::AssertionFailure() << "It costs " << price << ", but the finger saw " << touched.Seen;
        }
        return testing::AssertionSuccess();
    }
    Outcome Touch(int touches, double apart = 0) {
        Open();
        // If true, the buttons that lead to the tested one are tapped twice, too.
        _tapsTwice = touches > 1 && apart < A_GLANCE;
        Outcome outcome{.Before = KeptAndSent()};
        OrvelWidget* button = GetParam().Find(*this);
        if (!button) throw std::runtime_error("There is no such button");
        Vec2 place = button->GetScreenPosition();
        for (int i = 0; i < touches; ++i) {
            if (i) Player.Wait(apart - TAP);
            outcome.Seen = i && _tapsTwice ? "nothing yet" : TextsAt(place);
            Player.Tap(place);
        }
        Player.Wait(1);
        if (Finger.FindLabel("txt_adSecondsLeft")) Player.Tap("txt_adClose"); // the reward comes when the ad has ended
        Player.Wait(2);
        SetDelay(0);
        Player.Wait(1);
        outcome.After = KeptAndSent();
        ComeBack();
        std::string difference;
        auto agree = [&] {
            if (Player.Game()) difference = Kept().Changes(PlayerSnapshot::Shown(Game(), _newestGear));
            return Player.Game() && difference.empty();
        };
        EXPECT_TRUE(Player.WaitFor(agree, 5)) << "After touches: " << touches << ", the screen shows" << difference;
        return outcome;
    }

private:
    // Once the condition holds, also waits until new widgets are laid out and take touches.
    template<class Condition> bool WaitFor(Condition condition) {
        if (Player.WaitFor(condition, 5)) Player.Wait(A_GLANCE);
        return condition();
    }
    void SetDelay(double seconds) { // delays HTTP requests and the game connection, in each direction
        for (FaultyProxy* proxy : {&Rest, &Sea}) proxy->Delay(seconds);
    }

    void FillBooks() {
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
        if (!Finger.Begin() || !Finger.TakeRewards()) throw std::runtime_error("Not at sea\n" + Log.Text());
        Player.Wait(1);
        SetDelay(DELAY);
    }
    void ComeBack() { // closes whatever has opened, until nothing covers the sea
        auto isThere = [&] { return Player.Game() && Finger.IsAtSea() && Game().RewardManager().IsIdle(); };
        bool isBack = Player.WaitFor([&] {
            if (isThere()) return true;
            if (!Player.Game() || Finger.IsAtSea() || Finger.TouchWhatLeadsOn()) return false;
            Weak<OrvelView> open = Menus().Canvas().Peek();
            Finger.Dismiss();
            if (Player.Game() && Menus().Canvas().Peek() == open && Game().RewardManager().IsIdle())
                Menus().Canvas().Pop(); // a tap outside this view doesn't close it
            return false;
        });
        if (!isBack) throw std::runtime_error("No way back to the sea");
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
        all["sent"] = rows[0].Text(0) + " XP to come, " + rows[0].Text(1) + " invitations, " + rows[0].Text(2) +
                      " pieces of feedback, " + rows[0].Text(3) + " reports";
        return all;
    }
    PlayerSnapshot Kept() { return PlayerSnapshot::Kept(Server.Folder(), _uid, _newestGear); }

    std::string _uid, _saved = Files::DataFolder() + "-saved";
    uint64_t _newestGear = 0; // the highest id of gear in the saved game
    bool _tapsTwice = false;
};

std::string Price(Hand& hand, const char* product) { // a product's price, as shown on its button
    return MenuGoodsCostHelper::CostToString(hand.Game().Databases().ProductDB().GetConfig(product)->Cost,
                                             hand.Menus());
}
OrvelWidget* InBag(Hand& hand, GoodsType type, const char* id, const char* button = nullptr) {
    GameMenuContext& menus = hand.Menus();
    type == GoodsType::Bait ? menus.GearMenu().ShowBaitInventory() : menus.GearMenu().ShowPowerUpInventory();
    hand.FindA<OrvelScroller>();
    hand.Finger.Tap(*dynamic_cast<InventoryGoodsView&>(*menus.Canvas().Peek()).GetGoodsWidget(CRC::CRC16(id)));
    if (button) return hand.Find(button);
    const ProductConfig& product =
        *hand.Game().Databases().ProductDB().GetConfigByRewardGoodsTypeAndID(type, CRC::CRC16(id));
    return hand.Find(WidgetGoodsHelper::GetBuyText(menus, false, product));
}
// Finds the button with this text for a rod that isn't worn. If "button" is null, returns the rod itself.
OrvelWidget* AmongRods(Hand& hand, const char* button) {
    hand.Menus().KitMenu().ShowChooseKitTypeMenu();
    hand.Finger.Tap(*hand.FindA<KitInventoryButton>());
    OrvelWidget* rod = hand.FindA<KitInventoryButton>(1);
    return button ? hand.FindAfter(rod, button) : rod;
}
OrvelWidget* OfChest(Hand& hand, int slot, const char* button = nullptr) {
    ChestSlotEntryWidget* found = nullptr;
    hand.Player.Own().ForEachBelow<ChestSlotEntryWidget>([&](ChestSlotEntryWidget& chest) {
        if (chest.Slot().SlotIndex == slot) found = &chest;
    });
    return button ? hand.FindAfter(found, button) : found;
}
OrvelWidget* OfUser(Hand& hand, const char* uid, const char* button) { // finds a button on the popup about this player
    std::shared_ptr<User> user;
    hand.Player.WaitFor([&] { return bool(user = hand.Game().SocialManager().GetPublicUser(uid)); }, 5);
    hand.Menus().Canvas().Push(UserPopup::Create(hand.Menus(), user));
    return hand.Find(button);
}
OrvelWidget* AmongFriends(Hand& hand, const char* button) {
    hand.Finger.Tap(*hand.Menus().HudView().AvatarsTray->FriendButton);
    return hand.FindAfter(hand.FindA<WidgetUserCompact>(), button);
}
OrvelWidget* OfAccount(Hand& hand, const char* link) {
    hand.Menus().Canvas().Push(UserAccountMenuView::Create(hand.Menus()));
    return hand.FindAfter(hand.Find("txt_userAccountLinkButton"), link);
}
constexpr server::Query NONE_RUNS = "UPDATE chest_slots SET status = 1 WHERE status = 3";

const Button BUTTONS[] = {
    // The shop and the inventory
    {"BuyBaitInTheShop",
     [](Hand& hand) {
         hand.Menus().Shop().Show(ShopTab::Bait);
         return hand.FindAfter(hand.Find(Price(hand, "productBaitSquid")), "txt_shopConfirmationButton");
     }},
    {"BuyGearInTheShop",
     [](Hand& hand) {
         hand.Menus().Shop().Show(ShopTab::Gear);
         std::string price = Price(hand, "productKitUncommon1");
         return hand.FindAfter(hand.Find(price),
                               hand.Game().Localization().GetString("txt_shopConfirmationButton", {price}));
     }},
    {"WatchAFilmForGear",
     [](Hand& hand) {
         hand.Menus().Shop().Show(ShopTab::Gear);
         return hand.Find(Price(hand, ProductDatabase::AdWatchGearOfferID));
     }},
    {"BuyBaitInTheBag", [](Hand& hand) { return InBag(hand, GoodsType::Bait, "baitSquid"); }, true},
    {"BuyBaitWhenItIsOut",
     [](Hand& hand) {
         const ProductConfig* offer = hand.Game().Databases().ProductDB().GetConfig("productShrimpOffer");
         OutOfBaitPopup::Show(hand.Menus(), {offer}, [] {});
         return hand.Find(Price(hand, "productShrimpOffer"));
     },
     true},
    {"BuyCoinsWhenShort",
     [](Hand& hand) {
         hand.Menus().Shop().OnMissingGoods(GoodsItem(LootItem{LootID::Coin, 55000}));
         return hand.Find(Price(hand, "productCoin2"));
     }},
    {"BuyAPowerUp", [](Hand& hand) { return InBag(hand, GoodsType::PowerUp, "powerKillAllFishRare"); }, true},
    {"UseAPowerUp",
     [](Hand& hand) { return InBag(hand, GoodsType::PowerUp, "powerKillAllFishRare", "txt_powerUpInventoryUse"); }},
    {"PutOnBait", [](Hand& hand) { return InBag(hand, GoodsType::Bait, "baitSquid", "txt_equipGoods"); }},
    {"MultiplyBait", [](Hand& hand) { return hand.FindAfter(hand.Find("X1"), "X2"); }},

    // Gear and fish
    {"UpgradeGear", [](Hand& hand) { return AmongRods(hand, "txt_kitInventoryUpgrade"); }, true},
    {"EquipGear", [](Hand& hand) { return AmongRods(hand, "txt_kitInventoryEquip"); }},
    {"SellGear",
     [](Hand& hand) {
         OrvelWidget* sell = AmongRods(hand, "txt_kitInventorySell");
         GoodsItem reward = hand.FindA<KitInventoryButton>(1)->Kit->GetSellReward();
         std::string price = "+" + MenuGoodsCostHelper::CostToString(reward, hand.Menus());
         return hand.FindAfter(sell, hand.Game().Localization().GetString("txt_kitInventorySell", {price}));
     }},
    {"LookAtNewGear", [](Hand& hand) { return AmongRods(hand, nullptr); }},
    {"LockGear",
     [](Hand& hand) {
         AmongRods(hand, "txt_kitInventoryEquip");
         return hand.FindA<KitInventoryDetailsBoxWidget>()->FavoriteButton;
     },
     true},
    {"LevelUpAtSea", [](Hand& hand) { return hand.Find("txt_upgradeFishButtonQuickLink"); }, true},
    {"LevelUpInTheBook",
     [](Hand& hand) {
         // Makes the client request the book again.
         hand.Game().Player().FishBook().OnFishCaught({CRC::CRC16("fishPuffer"), 1, 0});
         hand.Menus().FishBookMenu().ShowFishBookMenu();
         hand.FindA<OrvelScroller>();
         OrvelWidget* fish = dynamic_cast<FishBookMenuView&>(*hand.Menus().Canvas().Peek()).GetUpgradableFishWidget();
         return hand.FindAfter(fish, "txt_upgradeFishButton");
     },
     true},
    {"ClaimACollection",
     [](Hand& hand) {
         hand.Menus().FishBookMenu().ShowFishBookMenu();
         hand.FindA<OrvelScroller>();
         OrvelWidget* claim = nullptr; // the button that the list has scrolled into view
         hand.Player.Own().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) {
             if (label.GetText() != "txt_fishBookNextReward") return;
             OrvelWidget* button = label.Parent()->GetChilds().back();
             float y = button->GetScreenPosition().Y;
             if (button->IsInteractable() && y > 150 && y < 800) claim = button;
         });
         return claim;
     },
     true},

    // Chests, mail and missions
    {"OpenAReadyChest", [](Hand& hand) { return OfChest(hand, 2); }},
    {"OpenARunningChest", [](Hand& hand) { return OfChest(hand, 0, "txt_chestSlotOpenNow"); }},
    {"OpenAWaitingChest", [](Hand& hand) { return OfChest(hand, 3, "txt_chestSlotOpenNow"); }},
    {"UnlockAChest", [](Hand& hand) { return OfChest(hand, 1, "txt_chestSlotStartUnlock"); }, false, NONE_RUNS},
    {"QueueAChest", [](Hand& hand) { return OfChest(hand, 3, "txt_chestSlotQueueButton"); }},
    {"WatchAFilmForAChest", [](Hand& hand) { return OfChest(hand, 1, "txt_chestSlotWatchAdsButton"); }},
    {"OpenALetter",
     [](Hand& hand) {
         InboxMenuView::Show(hand.Menus());
         return hand.Find("txt_inboxMessageOpen");
     },
     true},
    {"ClaimAMission",
     [](Hand& hand) {
         MissionMenuView::Show(hand.Menus());
         return hand.Find("txt_missionMenuRewardClaim");
     },
     true},

    // Players and stages
    {"AddAPlayer", [](Hand& hand) { return OfUser(hand, Hand::STRANGER, "txt_userDetailsAddFriendButton"); }},
    {"RemoveAPlayer", [](Hand& hand) { return OfUser(hand, Hand::FRIEND, "txt_userDetailsRemoveFriendButton"); }},
    {"ReportAPlayer",
     [](Hand& hand) {
         return hand.FindAfter(OfUser(hand, Hand::STRANGER, "txt_userReportButton"), "txt_userReportReasonCheating");
     }},
    {"AddAFriendByCode",
     [](Hand& hand) {
         hand.Finger.Tap(*hand.Menus().HudView().AvatarsTray->FriendButton);
         hand.FindAfter(hand.Find("txt_friendsAddButton"), "txt_continue");
         DeviceInput::Type(Hand::STRANGER);
         return hand.Find("txt_continue");
     }},
    {"RemoveAFriend",
     [](Hand& hand) {
         return hand.FindAfter(AmongFriends(hand, "txt_friendRemoveConfirmationButton"),
                               "txt_friendRemoveConfirmationButton");
     }},
    {"InviteAFriend", [](Hand& hand) { return AmongFriends(hand, "txt_friendInvite"); }},
    {"ChangeTheName",
     [](Hand& hand) {
         hand.Menus().Canvas().Push(UserAccountMenuView::Create(hand.Menus()));
         hand.FindAfter(hand.FindA<OrvelButton>(), "txt_editUserNameButton");
         hand.Finger.Tap(*hand.FindA<OrvelTextField>());
         DeviceInput::Type("Annabel");
         return hand.Find("txt_editUserNameButton");
     }},
    {"LinkPlayGames", [](Hand& hand) { return OfAccount(hand, "txt_userAccountLinkPlayGames"); }},
    {"LinkAnEmail",
     [](Hand& hand) {
         hand.FindAfter(OfAccount(hand, "txt_userAccountLinkEmail"), "txt_continue");
         DeviceInput::Type("ann@sea.example");
         return hand.Find("txt_continue");
     }},
    {"SailElsewhere",
     [](Hand& hand) {
         hand.Menus().Canvas().Push(ChooseGameStageMenuView::Create(hand.Menus()));
         return hand.FindA<WidgetLocationButton>(1); // the second stage
     }},
    {"SendFeedback",
     [](Hand& hand) { return hand.FindAfter(hand.Menus().HudView().FeedbackButton, "txt_feedbackSentimentHappy"); }},
};

using EveryButtonTest = Hand;

TEST_P(EveryButtonTest, ASecondTapHasNoUnexpectedEffectOrPrice) {
    const Outcome none, once = Touch(1);
    ASSERT_FALSE(once.After == once.Before) << "It does nothing";
    EXPECT_TRUE(ShowedItsPrice(once, none));
    for (double apart : {TAP, 0.8, 1.5}) { // at once, before the reply arrives, and just after it
        SCOPED_TRACE("A second touch after " + std::to_string(apart) + " s");
        const Outcome twice = Touch(2, apart);
        if (!GetParam().CanBeMeantTwice)
            EXPECT_TRUE(twice.After == once.After) << "It changes" << once.After.Changes(twice.After);
        EXPECT_TRUE(ShowedItsPrice(twice, once));
    }
}

TEST(EveryButtonBeforeTheGameTest, DoubleTapsCreateOnlyOneAccount) {
    const std::string GUEST = "txt_registrationLoginGuest", SUBMIT = "txt_registrationSubmit";
    for (const std::string& button : {GUEST, SUBMIT})
        for (double apart : {TAP, 0.8}) {
            SCOPED_TRACE(button + " again after " + std::to_string(apart) + " s");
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
