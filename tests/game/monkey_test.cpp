// Presses anything that a player could touch, at random, and checks that the game still works.
//
// The presses are the same in each run, unless TIDEWAKE_SEED changes them. TIDEWAKE_LONG=1 goes on for an hour of game
// time with each kind of account.

#include "app/session/game_camera_controller.h"
#include "app/shell/system_context.h"
#include "engine/random.h"
#include "engine/sound/sound_source.h"
#include "fishing/sounds/game_sound_fx_manager.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "ui/orvel_slider.h"
#include "ui/orvel_text_field.h"

namespace tidewake {
namespace {

const bool IS_LONG = std::getenv("TIDEWAKE_LONG");

using Gift = void (*)(server::Profile& player, const GameDatabases& tables);

void GiveEverything(server::Profile& player, const GameDatabases& tables) {
    GoodsInventory goods = GoodsItem(GoodsType::License, uint16_t(LicenseID::AdventureVIP), 1);
    for (LootID loot : {LootID::Coin, LootID::Cash}) goods.Add({GoodsType::Loot, uint16_t(loot), 20000});
    for (const BaitConfig& bait : tables.BaitDB().GetConfigs()) goods.Add({GoodsType::Bait, bait.HashedId(), 50});
    player.Exchange({}, goods);
    for (const FishConfig& fish : tables.FishDB().GetConfigs()) player.ChangeFish({fish.HashedId(), 1.7f, 30, 3});
    for (const GearConfig& gear : tables.GearDB().GetConfigs()) {
        auto fits = [&](const EffectConfig& effect) {
            return effect.Rank == 1 && effect.Rarity == gear.Rarity &&
                   std::ranges::find(effect.GearTypes, gear.Type) != effect.GearTypes.end();
        };
        auto& effects = tables.EffectDB().GetConfigs();
        if (auto effect = std::ranges::find_if(effects, fits); effect != effects.end())
            player.AddKit({.GearHashedID = gear.HashedId(), .Effects = {{effect->HashedID(), 1}}});
    }
}

struct Account {
    const char* Name;
    server::Query Change = ""; // applied to the server's database before the test
    Gift Gives = [](auto&, auto&) {};
    friend std::ostream& operator<<(std::ostream& to, const Account& account) { return to << account.Name; }
};

struct MonkeyTest : testing::TestWithParam<Account> {
    std::optional<UnseenWindow> Painted;
    LogCapture Log;
    InProcessServer Server{3};
    ScriptedPlayer Player;
    Angler Fisher{Player};
    Random Chance{Random::Global().Next()};
    std::deque<std::string> Latest; // the last presses, printed after a failure
    int Presses = 0;

    // A long run measures memory. For this, EmptyWindow() opens a window that stays open until the program ends, and
    // keeps the graphics driver's memory out of the result.
    MonkeyTest() { IS_LONG ? void(EmptyWindow()) : void(Painted.emplace()); }

    OrvelView* OnTop() {
        if (auto* system = Player.TestScene().Root().GetBelow<SystemContext>(); system && system->Canvas().Peek())
            return system->Canvas().Peek();
        return Player.Game() ? Fisher.Menus().Canvas().Peek() : nullptr;
    }
    bool IsAtSea() {
        return Player.Game() && Player.Game()->GameplayManager().PlayerBoat() && OnTop() == &Fisher.Menus().HudView() &&
               Fisher.IsAtSea();
    }
    std::string DescribeScreen() { // what is on the screen, for failure messages
        if (!OnTop()) return "No view is open";
        std::string text = "Open view: " + std::string(OnTop()->TypeName());
        OnTop()->Object().ForEachBelow<OrvelLabel>([&](OrvelLabel& label) { text += " \"" + label.GetText() + "\""; });
        return text;
    }

    struct Touchable {
        Vec2 Place;
        std::string Name;
    };
    std::vector<Touchable> FindTouchables() {
        std::vector<Touchable> found;
        auto add = [&](OrvelWidget& widget, const std::string& name) {
            OrvelWidget* root = &widget;
            while (root->Parent()) root = root->Parent();
            Vec2 place = widget.GetScreenPosition();
            bool isInSight =
                place.X >= 0 && place.X < float(Screen::Width) && place.Y >= 0 && place.Y < float(Screen::Height);
            if ((root == OnTop() || IsAtSea()) && isInSight && widget.IsVisible() && widget.IsInteractable())
                found.push_back({place, std::string(root->TypeName()) + " " + name});
        };
        SceneObject& all = Player.TestScene().Root();
        all.ForEachBelow<OrvelButton>(
            [&](OrvelButton& button) { add(button, button.Label() ? button.Label()->GetText() : button.TypeName()); });
        all.ForEachBelow<OrvelTextField>([&](OrvelTextField& field) { add(field, "field"); });
        all.ForEachBelow<OrvelSlider>([&](OrvelSlider& slider) { add(slider, "slider"); });
        return found;
    }
    Vec2 Anywhere() { return {Chance.Float(0, float(Screen::Width)), Chance.Float(0, float(Screen::Height))}; }
    void Key(KeyCode key) {
        DeviceInput::PressKey(key, true);
        Player.Wait(0.05);
        DeviceInput::PressKey(key, false);
    }

    void Press() {
        static constexpr const char* WORDS[] = {"Ann", "<b>",   "txt_ok", "ann@example.com",
                                                "{0}", "Ёж 🐟", "  ",     "99999999999"};
        auto touchable = FindTouchables();
        Touchable what = touchable.empty() ? Touchable{Anywhere(), "anywhere"}
                                           : touchable[size_t(Chance.Int(0, int(touchable.size())))];
        struct Way {
            int Weight;
            std::string Name;
            std::function<void()> Press;
        };
        const Way ways[] = {
            {50, "tap " + what.Name, [&] { Player.Tap(what.Place); }},
            {6, "tap anywhere", [&] { Player.Tap(Anywhere()); }},
            {6, "hold " + what.Name,
             [&] {
                 DeviceInput::MoveTouch(1, what.Place);
                 Player.Wait(Chance.Float(0.5f, 2));
                 DeviceInput::EndTouch(1, Chance.Int(0, 5) == 0);
             }},
            {10, "drag " + what.Name, [&] { Player.Swipe(what.Place, Anywhere()); }},
            {5, "type a text", [&] { DeviceInput::Type(WORDS[Chance.Int(0, int(std::size(WORDS)))]); }},
            {2, "press the return key", [&] { Key(KeyCode::Return); }},
            {12, "press the back key", [&] { Key(KeyCode::Escape); }},
            {2, "turn the screen", [&] { std::swap(Screen::Width, Screen::Height); }},
            {2, "switch to another app and back",
             [&] {
                 Player.TestScene().SetPaused(true);
                 Player.Wait(Chance.Float(0, 40));
                 Player.TestScene().SetPaused(false);
             }},
            {5, "fish",
             [&] {
                 auto place = [](float x, float y) {
                     return Vec2{x * float(Screen::Width), y * float(Screen::Height)};
                 };
                 Player.Swipe(place(0.4f, 0.5f), place(0.7f, 0.35f));
                 Player.Wait(Chance.Float(0, 8));
                 DeviceInput::MoveTouch(1, place(0.5f, 0.25f));
                 Player.Wait(Chance.Float(0, 8));
                 DeviceInput::EndTouch(1);
             }},
        };
        const Way* way = ways;
        for (int left = Chance.Int(0, 100); (left -= way->Weight) >= 0;) ++way;
        Latest.push_back(way->Name);
        if (Latest.size() > 40) Latest.pop_front();
        ++Presses;
        way->Press();
        Player.Wait(Chance.Int(0, 4) ? 0.5 : 0.02);
    }

    // Closes whatever is open as a player would: with the back key, or with a button that leads on, or with any button.
    bool ReturnToSea() {
        if (Screen::Width > Screen::Height) std::swap(Screen::Width, Screen::Height);
        for (int step = 0; step < 20; ++step) {
            if (!Player.WaitFor([&] { return OnTop(); }, 30)) return false;
            if (IsAtSea()) return true;
            if (Player.FindButton("txt_registrationLoginGuest")) Player.SignInAsGuest();
            Weak<OrvelView> before = *OnTop();
            Key(KeyCode::Escape);
            Player.Wait(1);
            if (OnTop() != before.Live() || IsAtSea()) continue;
            // False if a system message, such as one about a lost connection, covers the game.
            bool isInGame = OnTop() && Player.Game() && Fisher.IsOnTop(*OnTop());
            auto ways = FindTouchables();
            if (!(isInGame && Fisher.AcceptOrCloseView()) && !ways.empty())
                Player.Tap(ways[size_t(Chance.Int(0, int(ways.size())))].Place);
            Player.Wait(1);
        }
        return IsAtSea();
    }
    // Closes whatever opens, until nothing has covered the sea for two seconds. Before that, a catch or a reward may
    // still be shown, and if the player has changed their gear, the game rejoins the room.
    bool WaitUntilQuiet() {
        auto now = [&] { return Player.TestScene().Time().Real; };
        double since = now();
        return Player.WaitFor([&] {
            if (!IsAtSea()) ReturnToSea(), since = now();
            return now() > since + 2 && Player.Game()->RewardManager().IsIdle();
        });
    }
    // Checks that no sound keeps looping: only sounds from the pool may remain, because they end by themselves.
    void ExpectNoLoopingSounds() {
        Player.Game()->Object().GetBelow<GameSoundFXManager>()->Object().ForEachBelow<SoundSource>(
            [](SoundSource& source) { EXPECT_EQ(source.Object().Name().find("Audio Source Pool"), 0); });
    }
    // Checks that the boat can cast, that the camera shows the hook, and that client and server agree on what the
    // player owns.
    void ExpectAWorkingGame() {
        ASSERT_TRUE(ReturnToSea()) << DescribeScreen();
        auto is = [&](const BoatState& state) { return Fisher.Boat().SM().IsIn(state); };
        auto isIdle = [&] { return Fisher.Boat().Hook() && is(BoatStates::Idle); };
        auto isIn = [&] { return isIdle() || is(BoatStates::PostCollect); };
        constexpr double LONGEST_FIGHT = 120; // seconds, if the player never stops reeling
        ASSERT_TRUE(Fisher.WaitAtSea(isIn, true, LONGEST_FIGHT) && Player.WaitFor(isIdle, 5)) << DescribeScreen();
        ASSERT_TRUE(WaitUntilQuiet()) << DescribeScreen();
        EXPECT_EQ(PlayerTotals::Shown(*Player.Game()), PlayerTotals::Kept(Server.Folder(), Player.Game()->PlayerUID()));
        ExpectNoLoopingSounds();
        auto casts = [&](Vec2 from) {
            if (!Fisher.TakeRewards()) return false;
            Player.Swipe(from, {300, 410});
            return Player.WaitFor([&] { return Fisher.Boat().Hook() && Fisher.Boat().Hook()->IsCasted(); }, 3);
        };
        // A swipe does not cast if a prize or the results of a contest have just opened, or if it begins on one of the
        // emotes.
        constexpr Vec2 LEFT{100, 250}, RIGHT{460, 250}; // away from the buttons over the boats
        EXPECT_TRUE(casts(LEFT) || casts(RIGHT) || casts(LEFT) || casts(RIGHT)) << DescribeScreen();
        auto isInSight = [&] {
            HookEntity* hook = Fisher.Boat().Hook();
            return hook && Player.Game()->GameCamera().IsInCameraLimits(hook->Position());
        };
        EXPECT_TRUE(Player.WaitFor(isInSight, 5));
        EXPECT_EQ(Log.Count(LogLevel::Error), 0);
    }
};

TEST_P(MonkeyTest, TheGameStillWorksAfterRandomPresses) {
    if (!IS_LONG && std::string_view(GetParam().Name) == "tester")
        GTEST_SKIP() << "Runs only with TIDEWAKE_LONG=1: except for the debug menu, it covers the same as level12";
    ASSERT_TRUE(Player.SignInAsGuest() && Fisher.Begin());
    if (*GetParam().Change.Sql) {
        std::string uid = Player.Game()->PlayerUID();
        Player.End();
        Server.End(); // a running server would return the player to the former room
        server::Store(Server.Folder() + "/server.db").Change(GetParam().Change);
        Server.ChangePlayer(uid, GetParam().Gives);
        Server.Start();
        Player.Begin();
        ASSERT_TRUE(Player.WaitFor([&] { return Player.IsInRoom(); }));
    }
    constexpr double WARM = 1800; // seconds until everything has been loaded once
    double start = Player.TestScene().Time().Real, memory = 0;
    auto passed = [&] { return Player.TestScene().Time().Real - start; };
    while (passed() < (IS_LONG ? 3600 : 120) && !HasFailure()) {
        for (int i = 0; i < 30; ++i) Press();
        ExpectAWorkingGame();
        if (!memory && passed() > WARM) memory = ResidentMegabytes();
    }
    if (memory && !KEEPS_FREED_MEMORY) EXPECT_LT(ResidentMegabytes(), memory + 5);
    if (HasFailure()) {
        std::cout << "The latest presses:\n";
        for (const std::string& press : Latest) std::cout << press << "\n";
        std::cout << Log.Text();
    }
    std::cout << GetParam() << ": " << Presses << " presses, " << int(ResidentMegabytes()) << " MB\n";
}

INSTANTIATE_TEST_SUITE_P(
    , MonkeyTest,
    testing::Values(
        Account{"newcomer"}, Account{"level12", "UPDATE users SET xp = 360, last_stage = 'gameStageAdventure1'"},
        Account{"level60", "UPDATE users SET xp = 28133, last_stage = 'gameStageAdventure8'", GiveEverything},
        Account{"tester", "UPDATE users SET xp = 360, tags = 'tester', last_stage = 'gameStageAdventure1'"}),
    [](auto& info) { return info.param.Name; });

}
}
