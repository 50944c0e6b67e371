// With TIDEWAKE_LONG=1, plays for twelve hours of game time, and checks that there is always something new to reach,
// and that few fish are too strong for the player's rod. Prints a summary of each hour, for balancing the game.
// TIDEWAKE_SEED changes the random numbers.

#include "economy/activities/activity_manager.h"
#include "economy/chests/chest_slot_popups.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/goods/player_goods_manager.h"
#include "economy/levels/player_level_manager.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "engine/random.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish_book/player_fish_book.h"
#include "fishing/gear/kit_manager.h"
#include "fishing/hook/fishing_line_controller.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/fish_book/fish_book_menu_view.h"
#include "rewards_inventory/fish_book/fish_details_views.h"
#include "rewards_inventory/gear/choose_kit_type_menu_view.h"
#include "rewards_inventory/gear/kit_inventory_menu_view.h"
#include "rewards_inventory/gear/kit_popups.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"

#include <deque>
#include <set>

namespace tidewake {
namespace {

constexpr int MINUTE = 60, HOUR = 60 * MINUTE; // seconds

struct ProgressionTest : testing::Test {
    struct Tally {
        int Casts = 0, Baited = 0, TornOff = 0;
        std::array<int, 6> Landed{}, Lost{}; // number of fish by rarity; those in Lost broke the line
        int Special = 0;
        std::array<int, 2> Caught{}, Rare{}; // all fish, and rare or better ones; [0] without good bait, [1] with it
        double LongestWait = 0;              // seconds without anything new
        std::vector<double> ToBite;          // seconds from the splash to the bite
        int Contests = 0, ContestsWon = 0;   // contests in which other players caught something, too
        int Goals = 0, GoalsReached = 0;     // goals that all players in the room share
    };

    LogCapture Log;
    std::unique_ptr<InProcessServer> Server;
    std::unique_ptr<ScriptedPlayer> Player;
    std::unique_ptr<Angler> Fisher;
    Tally Hour; // what has happened in the current hour
    double Start = 0, LastNews = 0, SplashAt = 0;
    std::map<int, double> OpenedAt; // when each stage opened, in hours
    std::set<uint16_t> Species;
    uint32_t LastActivity = 0;
    int Level = 1;
    int FishCoins = 0;        // coins earned with all catches so far
    bool HasGoodBait = false; // true if the latest cast used good bait
    bool CastsTen = false;    // uses ten baits per cast, and spends cash on coins

    double Age() const { return Clock::Seconds() - Start; }
    GameContext& Game() { return *Player->Game(); }
    PlayerContext& Mine() { return Game().Player(); }
    const GameStageConfig& Stage() { return Game().GameParameters().GameStageConfig; }
    int Money(LootID loot) { return Mine().GoodsManager().GetLoot(loot).Amount; }
    template<class View> View* Open() { return dynamic_cast<View*>(Fisher->Menus().Canvas().Peek()); }

    void Begin() {
        Server = std::make_unique<InProcessServer>(3);
        Server->FramesPerLook = 3;
        constexpr int64_t EVENING = 18 * HOUR, DAY = 24 * HOUR; // midnight comes halfway through the test
        Clock::Turn(double((DAY + EVENING - Clock::UtcTicks() / TICKS_PER_SECOND % DAY) % DAY));
        Player = std::make_unique<ScriptedPlayer>();
        Fisher = std::make_unique<Angler>(*Player);
        Start = Clock::Seconds();
        ASSERT_TRUE(Player->SignInAsGuest() && BeginSession());
    }
    bool BeginSession() {
        if (!Fisher->Begin()) return false;
        std::function<void(const EntityMessage&)> count = [this](const EntityMessage& message) {
            if (auto* cast = message.As<EMHookCasted>(); cast && cast->Boat->IsMaster()) {
                ++Hour.Casts;
                Hour.Baited += !cast->Hook->Bait().IsInfinite;
                HasGoodBait = cast->Hook->Bait().Rarity > Rarity::Common;
                SplashAt = 0;
            }
            if (auto* splash = message.As<EMWaterSplash>();
                splash && !SplashAt && splash->From == Fisher->Boat().Hook())
                SplashAt = Age();
            if (auto* bite = message.As<EMFishHooked>(); bite && bite->Hook->IsMaster())
                Hour.ToBite.push_back(Age() - SplashAt);
            if (auto* caught = message.As<EMFishCollected>(); caught && caught->Boat && caught->Boat->IsMaster()) {
                uint16_t species = caught->Catch.Fish.HashedId;
                const FishConfig& fish = *Game().Databases().FishDB().GetConfigByHashedId(species);
                ++Hour.Landed[size_t(fish.Rarity)];
                FishCoins += caught->Catch.GetTotalCoins();
                Hour.Special += fish.SpecialFish();
                ++Hour.Caught[HasGoodBait];
                Hour.Rare[HasGoodBait] += fish.Rarity >= Rarity::Rare;
                if (Species.insert(species).second) NoteNews();
            }
            if (auto* broken = message.As<EMLineBreak>(); broken && broken->Boat->IsMaster() && broken->Fish)
                ++(broken->Reason == LineBreakReason::FishTooStrong ? Hour.TornOff
                                                                    : Hour.Lost[size_t(broken->Fish->Config().Rarity)]);
        };
        Game().EntityManager().Events().EntityMessageEvent.Join(*Fisher, count);
        Game().ActivityManager().Events().ActivityUpdatedEvent.Join(*Fisher, [this](const ActivityRef& activity) {
            if (activity->Finalized && activity->MyPosition() &&
                std::exchange(LastActivity, activity->InstanceID) != activity->InstanceID) // the server repeats results
                CountActivity(*activity);
        });
        return Player->WaitFor([&] { return Mine().LevelManager().IsXPSet() && Game().KitManager().GetMyLoadout(); });
    }
    // Leaves the room by calling "leave", and begins a session in the next one.
    template<class Action> bool BeginAfter(Action leave) {
        Weak<GameContext> before = Player->Game();
        leave();
        auto hasLeft = [&] {
            // The results of a contest may open first, and the game stays in the room until they are closed.
            if (before.Live() && Player->IsInRoom() && !Fisher->IsAtSea()) Fisher->AcceptOrCloseView();
            return !before.Live();
        };
        if (!Player->WaitFor(hasLeft) || !BeginSession()) return false;
        Player->Wait(1); // until the screen has faded in: before that, the player can't leave again
        return Fisher->TakeRewards();
    }

    void CountActivity(const ActivityData& activity) { // counts an activity that has ended
        if (activity.Config->IsCoop) {
            ++Hour.Goals;
            Hour.GoalsReached += activity.Progress >= activity.TargetAmount;
        } else if (activity.Leaderboard.Entries.size() > 1) {
            ++Hour.Contests;
            Hour.ContestsWon += activity.MyPosition() == 1;
        }
    }

    void NoteNews() {
        Hour.LongestWait = std::max(Hour.LongestWait, Age() - LastNews);
        LastNews = Age();
    }

    // Reels, but lets go while the tension meter is full, with the slow reactions of a beginner.
    void Fight() {
        constexpr float CALM = 0.7f; // TensionValue01() when the player resumes reeling
        std::deque<float> seen(size_t(Random::Global().Int(15, 30)));
        int before = Fisher->Catches + Fisher->Breaks;
        bool reels = true;
        Fisher->WaitAtSea([&] {
            HookEntity* hook = Fisher->Boat().Hook();
            FishingLineController* line = hook ? hook->LineController() : nullptr;
            seen.push_back(line ? line->TensionValue01() : 0);
            reels = seen.front() < (reels ? 1 : CALM);
            seen.pop_front();
            reels ? DeviceInput::MoveTouch(1, {270, 250}) : DeviceInput::EndTouch(1);
            return Fisher->Catches + Fisher->Breaks > before;
        });
        DeviceInput::EndTouch(1);
        Player->Wait(0.2);
    }

    // ---- What a player buys

    static int StepOf(const Kit& kit) { // level across all rarities: a higher rarity counts as four levels
        return 4 * (int(kit.GearConfig().Rarity) - 1) + kit.Effects().front().Level - 1;
    }
    // True if the kit is better than the worn one, or will be after a few upgrades.
    static bool IsBetter(const Kit& kit, const Kit& worn) {
        return kit.GearConfig().Rarity > worn.GearConfig().Rarity &&
               4 * (int(kit.GearConfig().Rarity) - 1) >= StepOf(worn) - 2;
    }
    void Confirm() { // presses the only button of the popup that has a text
        OrvelButton* agrees = nullptr;
        if (auto* popup = Open<KitDetailsPopup>())
            popup->Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
                if (button.Label() && !button.Label()->GetText().empty()) agrees = &button;
            });
        if (agrees) agrees->Trigger();
        Player->Wait(1);
    }
    void BuyGear() { // buys the first of today's offers that is better than the worn gear and affordable
        const ShopGearOffer* offer = Mine().ShopManager().GetGearOffer();
        if (!offer) return;
        for (const KitOffer& kit : offer->Offers) {
            Kit* sold = Game().KitManager().Get(kit.KitID);
            if (!sold || Game().KitManager().IsMine(*sold) || kit.Config->Cost.Amount > Money(LootID::Coin) ||
                !IsBetter(*sold, *Game().KitManager().GetMyLoadout()->GetKit(sold->GearConfig().Type)))
                continue;
            Fisher->Menus().Shop().Show(ShopTab::Gear);
            Player->Wait(1);
            if (auto* shop = Open<ShopMenuView>()) shop->BuyKitButtonClickedEvent.Raise(*sold, *kit.Config);
            Player->Wait(1);
            Confirm();
            return CloseAll();
        }
    }
    // Takes one step per call: puts on better gear, or else makes the cheapest upgrade, preferably of the rod, or else
    // sells a spare kit.
    bool ImproveGear() {
        KitManager& kits = Game().KitManager();
        KitLoadout& worn = *kits.GetMyLoadout();
        Kit *better = nullptr, *rises = nullptr, *old = nullptr;
        auto price = [](const Kit& kit) {
            return kit.GetUpgradeCost().Amount * (kit.GearConfig().Type == GoodsType::Rod ? 0.5 : 1);
        };
        for (auto& [id, kit] : kits.GetInventory()) {
            if (kit->GearConfig().IsCharacter()) continue; // characters can't be upgraded or sold
            const Kit* now = worn.GetKit(kit->GearConfig().Type);
            if (now == kit) {
                if (!kit->IsMaxed() && (!rises || price(*kit) < price(*rises))) rises = kit;
            } else if (now && IsBetter(*kit, *now)) {
                better = kit;
            } else {
                old = kit;
            }
        }
        if (rises && rises->GetUpgradeCost().Amount > Money(LootID::Coin)) rises = nullptr;
        Kit* chosen = better ? better : rises ? rises : old;
        if (!chosen) return true;
        if (chosen != old) NoteNews();
        Fisher->Menus().KitMenu().ShowChooseKitTypeMenu();
        Player->Wait(1);
        if (auto* menu = Open<ChooseKitTypeMenuView>()) menu->KitClickedEvent.Raise(chosen->GearConfig().Type);
        Player->Wait(1);
        auto* shelf = Open<KitInventoryMenuView>();
        if (!shelf) return false;
        (better ? shelf->EquipEvent : rises ? shelf->UpgradeEvent : shelf->SellEvent).Raise(*chosen);
        Player->Wait(1);
        if (chosen == old) Confirm();
        bool isNewLook = better || (rises && rises->IsMaxed() && rises->GetCosmeticEffect());
        if (isNewLook) return BeginAfter([&] { CloseAll(); }); // the client rejoins, so that others see the new look
        CloseAll();
        return Fisher->TakeRewards();
    }
    void CloseAll() { // presses the back key until nothing is open; if a view ignores the key, taps its button
        Player->WaitFor([&] {
            if (!Player->IsInRoom() || Fisher->IsAtSea()) return true;
            OrvelView* open = Fisher->Menus().Canvas().Peek();
            DeviceInput::PressKey(KeyCode::Escape, true);
            Player->Wait(0.1);
            DeviceInput::PressKey(KeyCode::Escape, false);
            Player->Wait(0.5);
            if (Player->IsInRoom() && Fisher->Menus().Canvas().Peek() == open) Fisher->AcceptOrCloseView();
            return false;
        });
    }
    bool ImproveFish() { // levels up a fish, or claims the reward of a complete collection
        const MicroCollection* complete = nullptr;
        for (auto& collection : Mine().MicroCollection().Collections())
            if (auto done = Mine().FishBook().FindBestCompletedRating(collection.FishConfigs);
                done && collection.NextRedeemRating != Rating::None && *done >= collection.NextRedeemRating)
                complete = &collection;
        const FishConfig* fish = Mine().FishBook().GetCheapestUpgradableFish();
        std::optional<GoodsItem> cost = fish ? Mine().FishBook().GetUpgradeCost(*fish) : std::nullopt;
        if (!cost || cost->Amount > Money(LootID::Coin)) fish = nullptr;
        if (!complete && !fish) return true;
        Fisher->Menus().FishBookMenu().ShowFishBookMenu();
        Player->Wait(1);
        if (auto* book = Open<FishBookMenuView>()) {
            if (complete) {
                book->CollectionRedeemClickedEvent.Raise(complete->Element, complete->Rarity);
                Fisher->Menus().Canvas().Close(*book);
            } else {
                book->FishClickedEvent.Raise(*fish);
                Player->Wait(1);
                if (auto* details = Open<FishBookUpgradeMenuView>()) details->UpgradeButton->Trigger();
                NoteNews();
                Player->Wait(1);
                CloseAll();
            }
        }
        return Fisher->TakeRewards();
    }
    void SpendCash() { // opens a chest if all slots are full, else buys good bait or coins
        const PlayerChestSlotsManager& chests = Mine().ChestSlotsManager();
        const ChestSlot* cheapest = nullptr;
        for (auto& [index, slot] : chests.GetSlots())
            if (auto cost = chests.GetOpenNowCost(slot);
                cost && (!cheapest || cost->Amount < chests.GetOpenNowCost(*cheapest)->Amount))
                cheapest = &slot;
        const ProductConfig* wish =
            Game().Databases().ProductDB().GetConfig(CastsTen ? "productCoin1" : "productBaitGlow");
        if (cheapest && !chests.Find(SlotStatus::Empty) && chests.IsUnlockingSlot()) {
            if (chests.GetOpenNowCost(*cheapest)->Amount > Money(LootID::Cash)) return;
            Fisher->Menus().HudView().ChestSlots->ClickedEvent.Raise(cheapest->SlotIndex);
            Player->Wait(1);
            if (auto* popup = Open<ChestSlotDetailsPopup>()) popup->OpenClickedEvent.Raise();
            ++Fisher->Chests;
            Player->Wait(1);
        } else if (wish && Money(LootID::Cash) >= 3 * wish->Cost.Amount) {
            Fisher->Menus().Shop().BuyProduct(*wish);
        }
    }

    void PutOnBestBait() {
        const BaitConfig* best = nullptr;
        for (const BaitConfig& bait : Game().Databases().BaitDB().GetConfigs())
            if (Mine().BaitManager().Get(bait.HashedId()).Amount > 0 && (!best || bait.Rarity > best->Rarity))
                best = &bait;
        if (!best || best == &Fisher->Boat().Hook()->Bait()) return;
        Game().ClientContext().SendBaitEquip(best->HashedId());
        Player->Wait(0.5);
    }

    // ---- Where to fish

    int Unseen(const GameStageConfig& stage) {
        const GameDatabases& tables = Game().Databases();
        int unseen = 0;
        for (const FishConfig* fish :
             tables.FishDB().GetConfigsForFishIDs(tables.FishFilterDB().GetConfig(stage.FishFilterID)->FishIDs))
            unseen += !Species.contains(fish->HashedId());
        return unseen;
    }
    // Goes to the newest stage. After some minutes without anything new, goes to the stage with the most species left
    // to catch.
    bool ChoosePlace() {
        constexpr double PATIENCE = 8 * MINUTE;
        const GameStageConfig *newest = nullptr, *unseen = &Stage();
        int number = 0;
        for (const GameStageConfig& stage : Game().Databases().GameStageDB().GetGameStageConfigs()) {
            if (stage.GameModeID != Stage().GameModeID || stage.LevelRequired > Level) continue;
            newest = &stage;
            if (Unseen(stage) > Unseen(*unseen)) unseen = &stage;
            if (OpenedAt.emplace(++number, Age() / HOUR).second) NoteNews();
        }
        const GameStageConfig* next = Age() - LastNews > PATIENCE ? unseen : newest;
        return next->Id == Stage().Id || BeginAfter([&] { Game().ConnectToGameStage(next->Id); });
    }

    void LookAtLevel() {
        int level = Mine().LevelManager().GetLevel();
        if (level > Level) NoteNews();
        Level = level;
    }

    void PlayOneRound() { // catches a fish, and does what players do before the next one
        constexpr double A_LOOK = 3;
        Fisher->WaitForBite();
        Fight();
        ASSERT_TRUE(Fisher->TakeRewards()) << Log.Text();
        LookAtLevel();
        if (Fisher->Catches < 3) return; // new players do nothing but fish until their third catch
        Player->Wait(A_LOOK);
        ASSERT_TRUE(Fisher->UseBaitChestsAndMissions()) << Log.Text();
        SpendCash();
        ASSERT_TRUE(Fisher->TakeRewards()) << Log.Text();
        BuyGear();
        ASSERT_TRUE(ImproveGear() && ImproveFish() && ChoosePlace()) << Log.Text();
        PutOnBestBait();
    }

    static double Share(double part, double all) { return all > 0 ? 100 * part / all : 0; }
    void PrintHour(int hour) {
        Hour.LongestWait = std::max(Hour.LongestWait, Age() - LastNews);
        std::string gear;
        for (const Kit* kit : Game().KitManager().GetMyLoadout()->Kits())
            gear += " " + std::to_string(int(kit->GearConfig().Rarity)) + "." + std::to_string(kit->GetLevel());
        int landed = 0, lost = 0;
        for (size_t rarity = 0; rarity < Hour.Landed.size(); ++rarity) {
            landed += Hour.Landed[rarity];
            lost += Hour.Lost[rarity];
        }
        std::ranges::sort(Hour.ToBite);
        auto lands = [&](size_t rarity) { return Share(Hour.Landed[rarity], Hour.Landed[rarity] + Hour.Lost[rarity]); };
        std::printf(
            "hour %2d: level %2d, stage %zu, %6d coins, %4d cash, %3zu species, gear%s, longest wait %4.1f min, "
            "%3d casts, %2.0f %% with bait, lost %4.1f %% (lands %3.0f %% uncommon, %3.0f %% rare), torn off "
            "%4.1f %%, 9 of 10 bites within %.1f s, %d chests, %d missions\n",
            hour, Level, OpenedAt.size(), Money(LootID::Coin), Money(LootID::Cash), Species.size(), gear.c_str(),
            Hour.LongestWait / MINUTE, Hour.Casts, Share(Hour.Baited, Hour.Casts), Share(lost, landed + lost), lands(2),
            lands(3), Share(Hour.TornOff, Hour.Casts), Hour.ToBite[Hour.ToBite.size() * 9 / 10], Fisher->Chests,
            Fisher->Missions);
        std::printf("         with other players in the room: won %d of %d contests, reached %d of %d goals\n",
                    Hour.ContestsWon, Hour.Contests, Hour.GoalsReached, Hour.Goals);
        std::printf("         %d coins from fish so far, %d special fish; %.0f %% rare or better, %.0f %% of %d with "
                    "bait that calls them\n",
                    FishCoins, Hour.Special, Share(Hour.Rare[0], Hour.Caught[0]), Share(Hour.Rare[1], Hour.Caught[1]),
                    Hour.Caught[1]);
        std::fflush(stdout);
    }

    void PlayForTwelveHours() {
        if (!std::getenv("TIDEWAKE_LONG"))
            GTEST_SKIP() << "Runs only with TIDEWAKE_LONG=1, because it takes a quarter of an hour in a release build";
        Begin();
        if (CastsTen) Game().ClientContext().SendBaitMultiplierRequest(10);
        const ProductConfig* dearest = Game().Databases().ProductDB().GetConfig("productKitLegendary");
        for (int hour = 1; hour <= 12; ++hour) {
            Hour = {};
            while (Age() < hour * HOUR && !HasFatalFailure()) PlayOneRound();
            if (HasFatalFailure()) return; // the session that PrintHour reads may be gone
            PrintHour(hour);
            EXPECT_LT(Hour.LongestWait, HOUR);
            EXPECT_LT(Hour.TornOff, Hour.Casts / 8);
            EXPECT_LT(Money(LootID::Coin), dearest->Cost.Amount)
                << "The player can afford the most expensive gear, so there is nothing left to save for";
        }
        std::printf("stages opened after");
        for (auto [place, hour] : OpenedAt) std::printf(" %.1f", hour);
        std::printf(" hours\n");
        EXPECT_EQ(OpenedAt.size(), 8);
    }
};

TEST_F(ProgressionTest, APlayerCanBuyBetterGearAndMoveToTheNextStage) {
    Begin();
    Player->End();
    // The next catch opens the next stage.
    server::Store(Server->Folder() + "/server.db").Change("UPDATE users SET xp = 70");
    PlayerTotals::Give(Server->Folder(), 4000);
    Player->Begin();
    ASSERT_TRUE(BeginSession());
    auto wearsBetter = [&] {
        return std::ranges::any_of(Game().KitManager().GetMyLoadout()->Kits(),
                                   [](const Kit* kit) { return kit->GearConfig().Rarity > Rarity::Common; });
    };
    for (int fish = 0; fish < 10 && (OpenedAt.size() < 2 || !wearsBetter()); ++fish) PlayOneRound();
    EXPECT_TRUE(wearsBetter());
    EXPECT_EQ(Stage().Id, "gameStageAdventure2");
}

TEST_F(ProgressionTest, APlayerStillMakesProgressAfterTwelveHoursOfPlay) { PlayForTwelveHours(); }

TEST_F(ProgressionTest, APlayerWhoUsesTenBaitsPerCastStillMakesProgressAfterTwelveHoursOfPlay) {
    CastsTen = true;
    PlayForTwelveHours();
}

}
}
