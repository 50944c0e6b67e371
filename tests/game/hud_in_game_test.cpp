// The HUD in a real game: toasts, chat, the players in the room, popups, and what the buttons do.

#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/ads/game_ads_controller.h"
#include "app/notices/deep_link_manager.h"
#include "app/notices/server_invite_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/gameplay_manager.h"
#include "app/shell/backend_context.h"
#include "app/shell/user_context.h"
#include "common/device_util.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/missions/mission_menu.h"
#include "economy/shop/shop_menu_view.h"
#include "economy/shop/shop_widgets.h"
#include "engine/sound/sound_source.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "fishing/sounds/game_music_manager.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/boat_hud.h"
#include "hud/chat/chat_manager.h"
#include "hud/chat/widget_comm_channel.h"
#include "hud/chat/widget_emote_selector.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/sharing_util.h"
#include "hud/stages/widget_game_stage_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widget_hud_menu.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/toast_notifications.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "protocol/chat_messages.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/goods/widget_goods_player.h"
#include "rewards_inventory/level_up/player_level_reward_ladder.h"
#include "tests/game/angler.h"
#include "tests/game/player_totals.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_text_field.h"

namespace tidewake {
namespace {

// If the device has no program to open a link or send a text, the game copies it to the clipboard and says so.
TEST(HudInGameTest, LinksAndSharedTextsAreCopiedToTheClipboardIfNoAppCanOpenThem) {
    setenv("PATH", "/nowhere", 1);
    UnseenWindow window;
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menu = player.Game()->GameMenuContext();
    player.Wait(1);
    auto copied = [&](HudMenuButtonId way) {
        DeviceInput::SetClipboard("");
        player.Tap(menu.HudView().PauseButton->GetScreenPosition());
        player.Wait(0.5);
        player.Tap(menu.HudView().HudMenu->GetButton(way)->GetScreenPosition());
        auto* popup = dynamic_cast<MessagePopup*>(menu.Canvas().Peek());
        if (popup) menu.Canvas().Close(*popup);
        player.Wait(0.5);
        return popup ? DeviceInput::Clipboard() : "";
    };
    EXPECT_EQ(copied(HudMenuButtonId::Discord), DeviceUtil::WebPage("/community"));
    // Without an app for mail, the game copies the whole mail link, which contains the player's id.
    std::string mail = copied(HudMenuButtonId::Support);
    EXPECT_NE(mail.find("\nID: " + player.Game()->PlayerUID()), std::string::npos) << "Copied text: " << mail;

    SharingUtil::ShareImage(menu.Canvas(), "/none.jpg");
    EXPECT_EQ(menu.Canvas().Peek(), &menu.HudView());
    menu.HudView().AvatarsTray->FriendButton->Trigger();
    ASSERT_TRUE(player.Tap("txt_friendShareCodeButton"));
    EXPECT_TRUE(DeviceInput::Clipboard().ends_with("/addfriend/" + player.Game()->PlayerUID()));
    EXPECT_TRUE(dynamic_cast<MessagePopup*>(menu.Canvas().Peek()));
}

TEST(HudInGameTest, MutingTheGameAlsoMutesTheSoundsOfAlertPopups) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.Game()->UserContext()->OptionsManager().SetSoundFXVolume(0);
    player.Game()->UserContext()->OptionsManager().SetMusicVolume(0);
    player.StartAgain();
    ASSERT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
    player.Wait(1);
    SystemContext& system = player.Game()->System();
    AlertPopup::Show(system.Canvas(), "Title", "Message", "Yes");
    ASSERT_TRUE(player.Tap("Yes"));
    float loudest = -1;
    player.TestScene().Root().ForEachBelow<SoundSource>([&](const SoundSource& source) {
        if (source.IsPlaying()) loudest = std::max(loudest, source.Volume());
    });
    EXPECT_EQ(loudest, 0);
}

TEST(HudInGameTest, ToastsAppearOneAtATimeAndWaitWhileAMenuIsOpen) {
    LogCapture log;
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menu = player.Game()->GameMenuContext();
    GameHudView& hud = menu.HudView();
    auto& toasts = NewChild<ToastNotificationController>(menu).Setup(menu, *hud.Toasts);
    std::vector<Weak<ToastNotificationWidget>> all;
    for (const char* title : {"one", "two", "three", "four"}) {
        auto& toast = ToastNotificationWidget::Create(title, "", "Icons/iconMissionPrefab");
        all.push_back(toast);
        toasts.MaybeShowToast(toast);
    }
    auto shown = [&] {
        std::string names;
        for (size_t i = 0; i < all.size(); ++i)
            if (all[i].Live() && all[i]->IsVisible() && all[i]->Button->GetScreenPosition().Y < float(Screen::Height))
                names += std::to_string(i);
        return names;
    };
    player.Wait(0.8);
    EXPECT_EQ(shown(), "0");
    player.TurnScreen();                              // the toast stays
    player.Tap(hud.PauseButton->GetScreenPosition()); // the toast covers this button
    player.Wait(0.8);
    EXPECT_EQ(shown(), "1");
    EXPECT_FALSE(hud.IsPauseMenuVisible());
    player.TurnScreen();
    MissionMenuView::Show(menu); // toasts would cover its close button, so they wait
    player.Wait(0.8);
    EXPECT_EQ(shown(), "");
    player.Tap(hud.PauseButton->GetScreenPosition()); // a tap outside the window closes it
    player.Wait(0.8);
    EXPECT_EQ(shown(), "1"); // comes back for the rest of its time
    for (const char* next : {"2", "3", ""}) {
        player.Wait(4.2);
        EXPECT_EQ(shown(), next);
    }

    // The HUD elements of a boat follow it exactly while the camera moves.
    GameCameraController& camera = player.Game()->GameCamera();
    ASSERT_TRUE(player.WaitFor([&] { return player.Game()->GameplayManager().PlayerBoat(); }));
    SceneObject& seat = player.Game()->GameplayManager().PlayerBoat()->FisherAnchor();
    auto* beside = player.TestScene().Root().GetBelow<BoatHudView>();
    SceneObject& far = player.TestScene().Root().NewChild("Far");
    far.SetPosition(seat.WorldPosition() + Vec3{seat.WorldPosition().X > 0 ? -9.f : 9.f, 0, 0});
    float start = camera.GetPosition().X;
    camera.SetTarget(&far);
    for (int i = 0; i < 10; ++i) {
        player.Frame();
        Vec2 pixel = camera.Camera().WorldToScreen(seat.WorldPosition());
        EXPECT_NEAR(menu.Canvas().Camera().Camera().ScreenToWorld(pixel).X, beside->Object().WorldPosition().X, 1e-3f);
    }
    EXPECT_GT(std::abs(camera.GetPosition().X - start), 1);

    // The back key closes the quick chat, and doesn't open the menu.
    auto* words = beside->Object().GetBelow<WidgetEmoteSelector>();
    words->Show();
    player.Wait(0.5);
    DeviceInput::PressKey(KeyCode::Escape, true);
    player.Wait(0.5);
    DeviceInput::PressKey(KeyCode::Escape, false);
    EXPECT_FALSE(words->IsOpen() || hud.IsPauseMenuVisible());

    // The player's own chat message slides up into its place, and never appears there before.
    words->Show();
    player.Wait(0.5);
    DeviceInput::MoveTouch(1, player.FindButton("txt_emoteThanks")->GetScreenPosition());
    player.Wait(0.05);
    DeviceInput::EndTouch(1);
    float highest = -INFINITY;
    // Make the HUD lay out its widgets again in each frame, as a running countdown can.
    for (int i = 0; i < 20; ++i, hud.PauseButton->SetLayoutDirty(), player.Frame())
        if (auto* said = player.Own().GetBelow<WidgetCommChannel>()->Object().GetBelow<OrvelLabel>()) {
            EXPECT_GE(said->Object().WorldPosition().Y, highest);
            highest = said->Object().WorldPosition().Y;
        }
    EXPECT_GT(highest, -INFINITY);

    // A chat message from a player without a name shows the player's id, so that it doesn't look like a message from
    // the game.
    player.Game()->ChatManager().Events().ChatMessageReceivedEvent.Raise("kmearm64", "", "Ahoy");
    auto isHeard = [&] {
        bool found = false;
        player.Own().GetBelow<WidgetCommChannel>()->Object().ForEachBelow<OrvelLabel>(
            [&](OrvelLabel& line) { found |= line.GetText().ends_with("kmearm64</color>: Ahoy"); });
        return found;
    };
    EXPECT_TRUE(player.WaitFor(isHeard, 5));

    // A player who reconnects appears in the room before the server has dropped the old connection.
    ClientsManager& clients = player.Game()->ClientContext().ClientsManager();
    auto avatars = [&] {
        player.Wait(0.1);
        int count = 0;
        hud.Object().ForEachBelow<WidgetAvatarIcon>([&](WidgetAvatarIcon&) { ++count; });
        return count;
    };
    ASSERT_EQ(avatars(), 1);
    uint64_t before = clients.Me()->ClientID;
    clients.OnReceiveClientInfoUpdate({.ClientID = before + 1, .Config = clients.Me()->Config});
    clients.RemoveClient(before);
    EXPECT_EQ(avatars(), 1);
    clients.RemoveClient(before + 1);
    EXPECT_EQ(avatars(), 0);
}

TEST(HudInGameTest, NewMessagesDoNotScrollTheChatWhileItIsRead) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler{player};
    ASSERT_TRUE(player.SignInAsGuest());
    player.End();
    // At this level, the player gets the VIP pass, without which the chat is locked.
    server::Store(server.Folder() + "/server.db").Change("UPDATE users SET xp = 360");
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    WidgetChatGameOverlay& chat = *game.GameMenuContext().HudView().ChatWindow;
    auto& lines = chat.Object().GetBelow<OrvelScroller>()->GetChilds();
    auto hear = [&](int count) {
        for (int i = 0; i < count; ++i) {
            game.ChatManager().Events().ChatMessageReceivedEvent.Raise("ann", "Ann", "Hello!");
            player.Frame();
        }
        player.Wait(0.3);
    };
    chat.SetVisible(true);
    hear(2);
    Vec2 last = lines.back()->GetScreenPosition();
    hear(100);
    EXPECT_NEAR(lines.back()->GetScreenPosition().Y, last.Y, 1);

    player.Swipe({270, 850}, {270, 650});
    player.Wait(2);
    auto read = std::ranges::find_if(lines, [&](auto* line) { return line->GetScreenPosition().Y < 700; });
    ASSERT_NE(read, lines.end());
    OrvelWidget& line = **read;
    Vec2 before = line.GetScreenPosition();
    hear(120); // the oldest messages are removed
    EXPECT_NEAR(line.GetScreenPosition().Y, before.Y, 1);

    chat.SetVisible(false);
    player.Wait(0.3);
    chat.SetVisible(true);
    player.Wait(0.3);
    EXPECT_NEAR(lines.back()->GetScreenPosition().Y, last.Y, 1);

    // What simulated players say is translated. What real players write is not, even if it looks like the key of a
    // text.
    std::string heard;
    game.ChatManager().Events().ChatMessageReceivedEvent.Join(
        angler, [&](const std::string&, const std::string&, const std::string& text) { heard += text + "|"; });
    game.Localization().SetLanguage(Language::French);
    for (const char* written : {"Love your hat!", "txt_hudMenuTitle"})
        game.ChatManager().OnChatMessage({.Message = written, .SenderClientID = game.ClientContext().ClientId()});
    EXPECT_EQ(heard, "J’adore ton chapeau !|txt_hudMenuTitle|");
}

TEST(HudInGameTest, AFanfareThatStartsDuringAnotherFanfareIsPlayedToItsEnd) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.Wait(3); // until the music at sea has faded in
    auto loudest = [&] {
        float volume = 0;
        player.Own().GetBelow<GameMusicManager>()->Object().ForEachBelow<SoundSource>(
            [&](SoundSource& source) { volume = std::max(volume, source.Volume()); });
        return volume;
    };
    GameMenuEvents& events = player.Game()->GameMenuContext().Events;
    float sea = loudest(), length = SoundClip::Load("Jingles/LevelUp")->TakeLength();
    for (int second = 0; second < 2; ++second) {
        events.LevelUpEvent.Raise();
        player.Wait(1);
        second ? events.ActivityResultCompletedEvent.Raise({}) : events.LevelUpEvent.Raise();
        float fanfare = loudest();
        EXPECT_GT(fanfare, 2 * sea);
        player.Wait(length - 0.1);
        EXPECT_EQ(loudest(), fanfare);
        player.Wait(10);
        EXPECT_FLOAT_EQ(loudest(), sea);
    }
}

TEST(HudInGameTest, PlayersWhoRunOutOfBaitAreOfferedMoreBait) {
    LogCapture log;
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    player.End();
    PlayerTotals::Give(server.Folder(), 100000);
    server::Store(server.Folder() + "/server.db").Change("UPDATE goods SET amount = 1 WHERE type = 0");
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    angler.PutOnGoodBait();

    auto bait = [&] { return angler.Boat().Hook() ? angler.Boat().Hook()->Bait().Id : ""; };
    auto castsAndReelsIn = [&] {
        int casts = angler.Casts;
        player.Swipe({200, 500}, {400, 340});
        if (!player.WaitFor([&] { return angler.Casts > casts; }, 1)) return false;
        angler.WaitAtSea([&] { return !angler.Boat().IsLineOut(); }, true);
        player.Wait(1); // the catch screen opens after a moment
        return angler.WaitAtSea([&] { return angler.Boat().SM().IsIn(BoatStates::Idle) && angler.IsAtSea(); });
    };
    auto open = [&] {
        player.Wait(0.6); // popups ignore touches at first
        return angler.Menus().Canvas().Peek();
    };
    EXPECT_TRUE(castsAndReelsIn()) << "The last bait cannot be cast";
    EXPECT_EQ(bait(), "baitShrimp");
    EXPECT_FALSE(castsAndReelsIn());
    ASSERT_TRUE(dynamic_cast<OutOfBaitPopup*>(open())) << open()->TypeName() << log.Text();
    player.Tap("txt_outOfBaitPopupShop");
    EXPECT_TRUE(dynamic_cast<ShopMenuView*>(open()));
    angler.Dismiss();
    player.Swipe({200, 500}, {400, 340});
    auto* popup = dynamic_cast<OutOfBaitPopup*>(angler.Menus().Canvas().Peek());
    ASSERT_TRUE(popup) << "The player can cast after closing the shop without buying bait";
    player.Game()->Player().BaitManager().Events().BaitInventoryChangedEvent.Raise({CRC::CRC16("baitSquid"), 5}, 5);
    EXPECT_TRUE(angler.FindLabel("txt_outOfBaitPopupMessage")) << "Squid don't replace the missing shrimp";
    int taps = 0; // of a player who still wants to fish
    for (; taps < 10 && !PlayerTotals::Shown(*player.Game()).Baits; ++taps) {
        angler.Tap(*popup->Object().GetBelow<WidgetShopSectionItem>());
        player.Wait(0.15);
    }
    EXPECT_GT(taps, 3) << "A tap meant for the sea buys bait";
    EXPECT_LT(taps, 10) << "A player who keeps tapping can't buy bait";
    player.Wait(1);
    const ProductConfig& adOffer = *player.Game()->Databases().ProductDB().GetConfig("productAdWatchShrimp");
    std::string offer = MenuGoodsCostHelper::CostToString(adOffer.Cost, angler.Menus());
    OrvelLabel* watch = angler.FindLabel(offer);
    ASSERT_TRUE(watch);
    angler.Tap(*watch);
    ASSERT_TRUE(player.Tap("txt_adClose") && angler.TakeRewards());
    EXPECT_EQ(PlayerTotals::Shown(*player.Game()).Baits, 30 + adOffer.Reward.Amount);
    EXPECT_EQ(PlayerTotals::Kept(server.Folder()).Baits, 30 + adOffer.Reward.Amount);
    auto adsLeft = [&] { return angler.Menus().Ads().GetRemainingView("adPlacementShrimp"); };
    EXPECT_EQ(adsLeft(), 0);
    EXPECT_FALSE(angler.FindLabel(offer)) << "The panel at the top offers the ad again on the same day";
    EXPECT_TRUE(castsAndReelsIn());
    EXPECT_EQ(bait(), "baitShrimp");

    // A player who buys no bait goes on with the endless one.
    player.End();
    server::Store(server.Folder() + "/server.db").Change("UPDATE goods SET amount = 0 WHERE type = 0");
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    EXPECT_FALSE(castsAndReelsIn());
    ASSERT_TRUE(dynamic_cast<OutOfBaitPopup*>(open()));
    angler.Dismiss();
    EXPECT_EQ(bait(), "baitWorld0");
    EXPECT_TRUE(castsAndReelsIn());
    server.GoToMidnight(1);
    EXPECT_EQ(adsLeft(), 1) << "The ad is not offered again on the next day";
}

TEST(HudInGameTest, TheButtonsWorkAndFitOnALandscapeScreen) {
    LogCapture log;
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    std::string uid = player.Game()->PlayerUID();
    player.End();
    server.ChangePlayer(uid, [](server::Profile& owner, const GameDatabases& tables) {
        GoodsItem power(GoodsType::PowerUp, CRC::CRC16("powerKillAllFishUncommon"), 1);
        owner.Exchange({}, GoodsInventory::Of({power, LootItem{LootID::Cash, 1000}}));
        for (const FishConfig& fish : tables.FishDB().GetConfigs())
            if (fish.WorldId == "world1" && fish.Rarity == Rarity::Common)
                owner.ChangeFish({fish.HashedId(), 1.1f, 1, 0});
    });
    server::Store store(server.Folder() + "/server.db");
    store.Change("UPDATE users SET xp = 360");
    store.Change("INSERT INTO chest_slots (uid, slot, chest, status, unlock_time) VALUES (?, 0, ?, ?, 0)",
                 {uid, CRC::CRC16("chestRare"), int(SlotStatus::Locked)});
    player.Begin();
    ASSERT_TRUE(angler.Begin() && angler.TakeRewards());
    GameContext& game = *player.Game();
    GameHudView& hud = angler.Menus().HudView();
    auto screen = [&]() -> SceneObject& { return angler.Menus().Canvas().Peek()->Object(); };
    auto tap = [&](OrvelWidget& button) {
        angler.Tap(button);
        player.Wait(1);
    };
    auto buttonBeside = [&](const std::string& label) {
        OrvelButton* found = nullptr;
        screen().ForEachBelow<OrvelLabel>([&](OrvelLabel& one) {
            auto* button = one.GetText() == label ? one.Parent()->Object().GetBelow<OrvelButton>() : nullptr;
            if (button && button->IsInteractable()) found = button;
        });
        return found;
    };
    auto tapBeside = [&](const std::string& label) {
        OrvelButton* found = buttonBeside(label);
        ASSERT_TRUE(found) << "There is no button next to " << label;
        tap(*found);
    };

    // Claim the reward of a collection.
    EXPECT_TRUE(game.Player().MicroCollection().CanRedeemCollectionRewards());
    tap(*hud.FishbookButton);
    tapBeside("txt_fishBookNextReward");
    EXPECT_FALSE(game.Player().MicroCollection().CanRedeemCollectionRewards());
    player.Tap("OK");
    player.Wait(0.5);
    EXPECT_FALSE(buttonBeside("txt_fishBookNextReward"));
    angler.Dismiss();

    // Shorten the player's name by a letter.
    std::string name = game.Backend().CurrentUser()->PlayerName;
    tap(*hud.PlayerInfo->Button);
    tapBeside(name);
    tap(*screen().GetBelow<OrvelTextField>());
    DeviceInput::PressKey(KeyCode::Backspace, true);
    player.Wait(0.1);
    DeviceInput::PressKey(KeyCode::Backspace, false);
    player.Tap("txt_editUserNameButton");
    player.Wait(1);
    name.pop_back();
    EXPECT_EQ(game.Backend().CurrentUser()->PlayerName, name);
    angler.Dismiss();
    EXPECT_TRUE(angler.FindLabel(name, hud.AvatarsTray->Object()));

    // Pay to open a chest that is still unlocking.
    ASSERT_TRUE(angler.OpenChest(SlotStatus::Locked));
    tap(*hud.ChestSlots->Object().GetBelow<ChestSlotEntryWidget>());
    player.Tap("txt_chestSlotOpenNow");
    player.Wait(1);
    EXPECT_TRUE(angler.TakeRewards());
    EXPECT_EQ(PlayerTotals::Kept(server.Folder()).Chests, 0);

    tap(*hud.PowerUpButton);
    player.Tap("txt_powerUpInventoryUse");
    player.Wait(1);
    EXPECT_EQ(store.Select("SELECT SUM(amount) FROM goods WHERE type = ?", {int(GoodsType::PowerUp)})[0].Number(0), 0);

    // The toasts of completed missions cover the menu button.
    EXPECT_TRUE(player.WaitFor([&] { return !player.Own().GetBelow<ToastNotificationWidget>(); }));
    // All buttons fit on a landscape screen, too.
    player.TurnScreen();
    tap(*hud.PauseButton);
    hud.Object().ForEachBelow<OrvelButton>([&](OrvelButton& button) {
        Vec2 at = button.GetScreenPosition();
        bool isFree = &button == hud.FeedbackButton || !hud.FeedbackButton->ScreenPositionIsInZone(at);
        if (button.IsVisible())
            EXPECT_TRUE(isFree && at.X > 0 && at.X < 960 && at.Y > 0)
                << "A button is covered or off the screen at " << at.X << ", " << at.Y;
    });

    // Sail to another stage.
    tap(*hud.HudMenu->GetButton(HudMenuButtonId::ChooseGameStage));
    const std::string next = "gameStageAdventure2";
    WidgetGameStageButton* place = nullptr;
    screen().ForEachBelow<WidgetGameStageButton>([&](auto& one) {
        if (one.GameStageID() == next) place = &one;
    });
    ASSERT_TRUE(place);
    auto isThere = [&] { return player.Game() && player.Game()->GameParameters().GameStageConfig.Id == next; };
    player.Tap(place->GetScreenPosition() - Vec2{165, 0});
    ASSERT_FALSE(player.WaitFor(isThere, 5)) << "A tap next to the stage's picture also goes there";
    angler.Tap(*place);
    EXPECT_TRUE(player.WaitFor(isThere, 20));

    // The stage's name and its effects on fish fit between the buttons, even if the screen is rotated while they are
    // shown.
    auto below = [&] {
        OrvelLabel *defence = angler.FindLabel("txt_locationInfoBaseFishDefense"),
                   *sale = angler.FindLabel("txt_locationInfoBaseSaleMultiplier");
        return defence && sale ? defence->GetScreenPosition().Y - sale->GetScreenPosition().Y : -1;
    };
    EXPECT_TRUE(player.WaitFor([&] { return below() == 0; }, 5));
    std::swap(Screen::Width, Screen::Height);
    EXPECT_TRUE(player.WaitFor([&] { return below() > 10; }, 1));
}

TEST(HudInGameTest, TheActivityCanBeTappedWhileTheHookIsDeep) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    player.TurnScreen();
    OrvelButton* watch = nullptr; // plays an ad for bait
    angler.Menus().HudView().ActivityPivot->Object().ForEachBelow<OrvelButton>([&](auto& one) { watch = &one; });
    ASSERT_TRUE(watch);
    player.Swipe({480, 270}, {600, 200});
    player.Game()->GameCamera().SetOffset({0, -20, 0});
    player.Wait(1);
    EXPECT_TRUE(angler.Boat().IsLineOut());
    angler.Tap(*watch);
    EXPECT_TRUE(player.WaitFor([&] { return angler.FindLabel("txt_adSecondsLeft"); }, 1));
    std::swap(Screen::Width, Screen::Height);
}

TEST(HudInGameTest, CoinsAndScoreDoNotCountUpFromZeroAtTheStart) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    std::string board = LeaderboardHelper::GetFisherScoreLeaderboardID(*player.Game());
    player.End();
    PlayerTotals::Give(server.Folder(), 5000);
    server::Store(server.Folder() + "/server.db")
        .Change("INSERT INTO scores (board, uid, score) SELECT ?, uid, 70 FROM users", {board});
    player.Begin();
    std::string coins, score;
    auto look = [&] {
        auto* hud = player.Own().GetBelow<GameHudView>();
        if (!hud) return false;
        auto note = [](std::string& seen, Component& counter) {
            auto* amount = counter.Object().GetBelow<OrvelLabel>();
            if (amount && !seen.ends_with(amount->GetText())) seen += " " + amount->GetText();
        };
        note(coins, *hud->CoinInventory);
        note(score, *hud->Object().GetBelow<WidgetPlayerFisherScore>());
        return false;
    };
    player.WaitFor(look, 10);
    EXPECT_EQ(coins, " 5,000");
    EXPECT_EQ(score, " 70");
}

TEST(HudInGameTest, ALongLeaderboardOpensAtThePlayersOwnRank) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin());
    std::string board = LeaderboardHelper::GetFisherScoreLeaderboardID(*player.Game());
    player.End();
    {
        server::Store kept(server.Folder() + "/server.db");
        kept.Change("INSERT INTO scores (board, uid, score) SELECT ?, uid, 1 FROM users", {board});
        for (int i = 0; i < 60; ++i)
            kept.Change("INSERT INTO scores (board, uid, score) VALUES (?, ?, ?)",
                        {board, "other" + std::to_string(i), i % 2 * 2});
    }
    player.Begin();
    ASSERT_TRUE(player.WaitFor([&] { return player.Game(); }) && angler.Begin() && angler.TakeRewards());
    angler.Tap(*player.Own().GetBelow<WidgetPlayerFisherScore>());
    player.Wait(1);
    SceneObject& list = angler.Menus().Canvas().Peek()->Object();
    EXPECT_TRUE(angler.FindLabel("<b>{0}</b>", list));
    EXPECT_TRUE(angler.FindLabel("34.", list)) << "The list does not show the players below this one";
}

TEST(HudInGameTest, TheLevelRewardsAreListedForThirtyLevels) {
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());
    PlayerLevelRewardLadderController::ShowRewardLadder(angler.Menus());
    player.Wait(1);
    std::string list;
    angler.Menus().Canvas().Peek()->Object().GetBelow<OrvelScroller>()->Object().ForEachBelow<OrvelLabel>(
        [&](OrvelLabel& label) { list += " " + label.GetText(); });
    EXPECT_TRUE(list.starts_with(" 2 ") && list.find(" 31 ") != list.npos) << list;
    EXPECT_TRUE(list.find(" 32 ") == list.npos && list.ends_with(" ...")) << list;
}

TEST(HudInGameTest, TheWelcomeMailOpensAndEachInvitationIsShownOnce) {
    LogCapture log;
    InProcessServer server;
    ScriptedPlayer player;
    Angler angler(player);
    ASSERT_TRUE(player.SignInAsGuest() && angler.Begin() && angler.TakeRewards());

    auto mail = [&] { return angler.Menus().HudView().DynamicHudButtons->Object().GetBelow<OrvelButton>(); };
    ASSERT_TRUE(player.WaitFor(mail, 5));
    angler.Tap(*mail());
    ASSERT_TRUE(player.Tap("txt_inboxMessageOpen") && player.Tap("OK"));
    player.Wait(0.5);
    EXPECT_FALSE(player.FindButton("txt_inboxMessageOpen"));
    angler.Dismiss();
    EXPECT_TRUE(angler.IsAtSea() && !mail());
    EXPECT_EQ(player.Game()->Player().GoodsManager().Get(GoodsType::Bait, CRC::CRC16("baitGlow")).Amount, 3);

    auto isInvited = [&] { return player.Game()->System().ServerInviteManager().Invitation().has_value(); };
    auto invite = [&](const char* link = "/joingamestage/gameStageAdventure2/sender/Ann") {
        player.TestScene().Root().GetBelow<DeepLinkManager>()->ReceiveLink(link);
    };
    invite();
    EXPECT_TRUE(player.Tap("txt_joinServerInviteCancelLabel"));
    EXPECT_TRUE(isInvited()) << "An invitation that the player postpones must stay until the next start";

    // An invitation that arrives while the client rejoins the room, as after a change of gear, is shown when the player
    // is back in the room, and only once.
    Weak<GameContext> left;
    auto rejoin = [&](double invitedAfter) {
        left = *player.Game();
        player.Game()->Reconnect();
        player.Wait(invitedAfter);
        if (invitedAfter) invite();
        return player.WaitFor([&] { return !left.Live() && player.IsInRoom(); }, 20);
    };
    for (double seconds : {0.05, 0.3, 0.5}) {
        SCOPED_TRACE("Invited " + std::to_string(seconds) + " s after the player began to rejoin");
        ASSERT_TRUE(rejoin(seconds));
        EXPECT_TRUE(player.Tap("txt_joinServerInviteCancelLabel"));
    }
    ASSERT_TRUE(rejoin(0));
    player.Wait(1);
    EXPECT_TRUE(angler.IsAtSea());

    // A player who has declined an invitation stays on the same stage, even if the connection is lost.
    left = *player.Game();
    player.Own().GetBelow<WebSocketClient>()->Disconnect(DisconnectReason::WebSocketError);
    ASSERT_TRUE(player.WaitFor([&] { return !left.Live() && player.IsInRoom(); }, 20));
    player.Wait(1);
    EXPECT_NE(player.Game()->GameParameters().GameStageConfig.Id, "gameStageAdventure2");
    EXPECT_TRUE(angler.IsAtSea() && isInvited());
    invite();
    player.Wait(1);
    invite("/joingamestage/gameStageAdventure3/sender/Ben"); // while the first invitation is still unanswered
    left = *player.Game();
    EXPECT_TRUE(player.Tap("txt_joinServerInviteConfirmLabel"));
    EXPECT_TRUE(player.WaitFor([&] { return !left.Live() && player.IsInRoom(); }, 20));
    EXPECT_TRUE(player.Tap("txt_joinServerInviteConfirmLabel"));
    EXPECT_FALSE(isInvited());
}

}
}
