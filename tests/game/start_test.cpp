// Tests how new players reach a room, and how players get back into the game at later starts.

#include "accounts_services/account/widget_player_info.h"
#include "app/session/client_context.h"
#include "app/shell/backend_context.h"
#include "app/shell/system_context.h"
#include "app/shell/user_context.h"
#include "engine/net/http_client.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/settings/settings_menu.h"
#include "protocol/session_messages.h"
#include "protocol/web_socket_client.h"
#include "server/store.h"
#include "tests/game/scripted_player.h"
#include "tutorial/tutorial_menu_context.h"
#include "ui/orvel_slider.h"
#include "ui/orvel_text_field.h"

namespace tidewake {
namespace {

TEST(StartTest, SettingsAreKeptIfThePhoneEndsTheGameInTheBackground) {
    InProcessServer server{0, OwnAddress(), true};
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menus = player.Game()->GameMenuContext();
    auto isLessonShown = [&] { return menus.Tutorial().Canvas().Peek(); };
    EXPECT_TRUE(player.WaitFor(isLessonShown));
    menus.Canvas().Push(SettingsMenuView::Create(menus));
    player.Wait(0.5);
    player.Tap(menus.Canvas().Peek()->Object().GetBelow<OrvelSlider>()->GetScreenPosition()); // music at half volume
    ASSERT_TRUE(player.Tap("txt_optionsLanguage") && player.Tap("txt_optionsLanguageFrench"));
    player.Wait(0.5);
    EXPECT_EQ(player.FindButton("txt_optionsLanguage")->Label()->GetTextRenderer()->GetTextMesh().Text(), "Langue");
    menus.Canvas().Close(*menus.Canvas().Peek());
    EXPECT_TRUE(player.WaitFor(isLessonShown)) << "The tutorial does not return after the settings were closed";

    std::string path = Files::DataFolder() + "/preferences.json";
    EXPECT_NE(Files::Read(path)->find("MusicVolume"), std::string::npos)
        << "The game forgets the music volume after a crash";
    TutorialMenuContext& lessons = menus.Tutorial();
    for (TutorialID done : {TutorialID::MoveBoat, TutorialID::CastLine}) {
        player.Game()->ClientContext().SendTutorialCompleted(done);
        ASSERT_TRUE(player.WaitFor([&] { return lessons.IsCompleted(done); }));
    }
    player.TestScene().SetPaused(true); // and now the phone kills the game without warning
    std::string kept = *Files::Read(path);
    player.End();
    ASSERT_TRUE(Files::Write(path, kept));
    Preferences::Reload();
    player.Begin();
    SystemContext* system = nullptr;
    auto hasTexts = [&] { return (system = player.Own().GetBelow<SystemContext>()) && system->LocalizationManager(); };
    ASSERT_TRUE(player.WaitFor(hasTexts) && !player.IsInRoom());
    EXPECT_EQ(system->LocalizationManager()->Language(), Language::French)
        << "The game does not use the chosen language before it has signed the player in";
    ASSERT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
    EXPECT_NEAR(player.Game()->UserContext()->OptionsManager().MusicVolume(), 0.5f, 0.05f);
    EXPECT_EQ(player.Game()->Localization().GetString("txt_optionsLanguage"), "Langue");
    TutorialMenuContext& again = player.Game()->GameMenuContext().Tutorial();
    EXPECT_TRUE(player.WaitFor([&] { return again.IsTutorialActive(TutorialID::CastLine); }))
        << "A player who has not reeled in yet does not get the lesson about casting again";
}

TEST(StartTest, PlayersWhoTryAnotherLanguageCanReturnToTheirOwn) {
    InProcessServer server;
    ScriptedPlayer player;
    player.End();
    setenv("LC_ALL", "de_DE.UTF-8", 1); // the next ScriptedPlayer resets it
    player.Begin();
    ASSERT_TRUE(player.SignInAsGuest());
    GameMenuContext& menus = player.Game()->GameMenuContext();
    menus.Canvas().Push(SettingsMenuView::Create(menus));
    for (const char* language : {"txt_optionsLanguageEnglish", "txt_optionsLanguageGerman"})
        ASSERT_TRUE(player.Tap("txt_optionsLanguage") && player.Tap(language)) << language << " is not offered";
    EXPECT_EQ(player.Game()->Localization().Language(), Language::German);
}

TEST(StartTest, AGuestWhoLinksAnEmailAddressCanSignInWithIt) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    std::string uid = player.Game()->PlayerUID();
    player.Wait(1);
    player.Tap(player.Game()->GameMenuContext().HudView().PlayerInfo->Button->GetScreenPosition());
    ASSERT_TRUE(player.Tap("txt_userAccountLinkButton") && player.Tap("txt_userAccountLinkEmail"));
    auto type = [&](const char* text, const char* button) {
        player.Wait(0.6);
        OrvelTextField* field = nullptr; // the topmost text field
        player.Own().ForEachBelow<OrvelTextField>([&](OrvelTextField& one) { field = &one; });
        player.Tap(field->GetScreenPosition());
        DeviceInput::Type(text);
        return player.Tap(button);
    };
    ASSERT_TRUE(type("ann@sea.example", "txt_continue"));
    player.Wait(1);
    player.Tap(Vec2{30, 4}); // a tap outside the popup closes it
    ASSERT_TRUE(player.Tap("txt_userAccountLogOutButton") && player.Tap("txt_userLogOutMenuLogOut"));
    ASSERT_TRUE(player.Tap("txt_registrationLoginEmail"));
    player.Wait(0.6);
    player.Tap(player.Own().GetBelow<OrvelTextField>()->GetScreenPosition());
    DeviceInput::Type("ann@sea.example");
    player.Wait(0.1);
    DeviceInput::PressKey(KeyCode::Return, true); // submits the email address, as the button below it does
    player.Wait(0.1);
    DeviceInput::PressKey(KeyCode::Return, false);
    ASSERT_TRUE(player.Tap("txt_emailAccountPasswordForgotButton") && type("ann@sea.example", "txt_continue"));
    ASSERT_TRUE(player.Tap("txt_forgotPasswordSuccessButtonOk"));
    std::string mail = *Files::Read(std::filesystem::directory_iterator(server.Folder() + "/outbox")->path());
    HttpRequest page("POST", mail.substr(mail.rfind("http"), mail.rfind('\n') - mail.rfind("http")));
    page.SetBody("password=secret");
    page.Send();
    ASSERT_TRUE(player.WaitFor([&] { return page.IsDone(); }));
    ASSERT_TRUE(type("a guess", "txt_emailAccountLoginButton"));
    player.Wait(1);
    ASSERT_TRUE(type("secret", "txt_emailAccountLoginButton"));
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }) && player.Game()->PlayerUID() == uid);
}

TEST(StartTest, AGuestIsWarnedIfTheDeviceCannotSaveTheirAccount) {
    InProcessServer server;
    ScriptedPlayer player;
    std::string secrets = Files::DataFolder() + "/secure";
    std::filesystem::rename(secrets, secrets + "-away");
    ASSERT_TRUE(Files::Write(secrets, "in the way"));
    ASSERT_TRUE(player.SignInAsGuest());
    std::string uid = player.Game()->PlayerUID();
    EXPECT_TRUE(player.WaitFor([&] { return player.FindButton("txt_unsavedButtonOk"); }));
    EXPECT_TRUE(player.Tap("txt_unsavedButtonOk"));
    std::filesystem::remove(secrets);
    std::filesystem::rename(secrets + "-away", secrets);
    player.End();
    EXPECT_TRUE(Preferences::Commit());
    player.Begin();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }) && player.Game()->PlayerUID() == uid);
}

TEST(StartTest, AGuestGetsTheirOldAccountBackAfterTheServerRestoresABackup) { // each database knows a different guest
    InProcessServer server;
    ScriptedPlayer player;
    std::string current = "first";
    auto switchTo = [&](const std::string& world) {
        server.End();
        std::filesystem::rename(server.Folder(), server.Folder() + std::exchange(current, world));
        if (std::filesystem::exists(server.Folder() + world))
            std::filesystem::rename(server.Folder() + world, server.Folder());
        server.Start();
    };
    auto enter = [&](const std::string& world) {
        player.End();
        switchTo(world);
        player.Begin();
    };
    std::map<std::string, std::string> uids;
    auto isKnownGuest = [&] {
        return player.WaitFor([&] { return player.IsInRoom(); }) && player.Game()->PlayerUID() == uids[current];
    };
    for (const char* world : {"first", "second", "third"}) {
        if (current != world) enter(world);
        ASSERT_TRUE(player.SignInAsGuest());
        uids[world] = player.Game()->PlayerUID();
    }
    for (const char* world : {"first", "third", "second"}) {
        enter(world);
        EXPECT_TRUE(isKnownGuest()) << "The player got another account with the " << world << " database";
    }
    auto isAsked = [&] { return player.FindButton("txt_registrationLoginGuest"); };
    enter("fourth");
    ASSERT_TRUE(player.WaitFor(isAsked));
    switchTo("first"); // before the player has chosen how to sign in
    ASSERT_TRUE(player.Tap("txt_registrationLoginGuest") && isKnownGuest());
    player.Wait(1);
    player.Game()->Logout();
    ASSERT_TRUE(player.SignInAsGuest());
    enter("second");
    EXPECT_TRUE(player.WaitFor(isAsked)) << "The game signs the player in again after they have signed out";
}

// The message that the login has expired opens over the sign-in screens. Its button must work there, too.
TEST(StartTest, ANewPlayerCanContinueIfTheLoginExpiresWhileTheyChooseAName) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.Tap("txt_registrationLoginGuest"));
    ASSERT_TRUE(player.WaitFor([&] { return player.FindButton("txt_registrationSubmit"); }));
    server::Store(server.Folder() + "/server.db").Change("DELETE FROM sessions WHERE kind = 'game'");
    ASSERT_TRUE(player.Tap("txt_registrationSubmit"));
    ASSERT_TRUE(player.Tap("txt_backendReboot"));
    ASSERT_TRUE(player.WaitFor([&] { return !player.FindButton("txt_backendReboot"); }));
    EXPECT_TRUE(player.Tap("txt_registrationSubmit") && player.WaitFor([&] { return player.IsInRoom(); }));
}

TEST(StartTest, AnImpatientTapDoesNotSkipTheChoiceOfAName) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.Tap("txt_registrationLoginGuest"));
    ASSERT_TRUE(player.WaitFor([&] { return player.FindButton("txt_registrationSubmit"); }));
    player.Wait(0.1);
    player.Tap(player.FindButton("txt_registrationSubmit")->GetScreenPosition() + Vec2{150, 0});
    EXPECT_TRUE(player.FindButton("txt_registrationSubmit"));
    EXPECT_TRUE(player.Tap("txt_registrationSubmit") && player.WaitFor([&] { return player.IsInRoom(); }));
}

// The server may know stages that are missing in this client's game data.
TEST(StartTest, ThePlayerCanKeepPlayingIfTheServerSendsAnUnknownFishingStage) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.Wait(1);
    Weak<GameContext> before = *player.Game();
    player.Game()->ConnectToGameStage("gameStageAdventure1");
    ASSERT_TRUE(player.WaitFor([&] { return !before && player.TestScene().Root().GetBelow<ClientContext>(); }));
    NetworkMessageGameInit message;
    message.GameStageId = "unheard-of";
    player.TestScene().Root().GetBelow<WebSocketClient>()->MessageReceivedEvent.Raise(message);
    ASSERT_TRUE(player.Tap("txt_errorBrinehallServerErrorButton"));
    player.Wait(0.1);
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
}

TEST(StartTest, LoggingOutInDevelopmentModeDoesNotLogOutTheNormalGame) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    std::string uid = player.Game()->PlayerUID();
    player.Game()->Backend().ChangeName("Milo", {}, {});
    player.Wait(1);
    player.End();
    setenv("TIDEWAKE_DEV", "1", 1);
    player.Begin();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }));
    player.Wait(1);
    player.Game()->Logout(); // leads to the menu where developers choose a server
    EXPECT_TRUE(player.Tap("CONNECT") && player.WaitFor([&] { return player.IsInRoom(); }));
    player.End();
    unsetenv("TIDEWAKE_DEV");
    player.Begin();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }) && player.Game()->PlayerUID() == uid);
    EXPECT_EQ(player.Game()->Backend().CurrentUser()->PlayerName, "Milo");

    player.Game()->Logout(); // logging out of the normal game also logs out the development mode
    player.End();
    setenv("TIDEWAKE_DEV", "1", 1);
    player.Begin();
    EXPECT_TRUE(player.WaitFor([&] { return player.FindButton("txt_registrationLoginGuest"); }));
    unsetenv("TIDEWAKE_DEV");
}

TEST(StartTest, DevelopmentModeHasItsOwnGuestAccount) {
    InProcessServer server;
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.End();
    server.End();
    std::filesystem::remove_all(server.Folder()); // makes the server forget the guest of the normal game
    server.Start();
    setenv("TIDEWAKE_DEV", "1", 1);
    player.Begin();
    ASSERT_TRUE(player.Tap("txt_backendReboot") && player.Tap("CONNECT") && player.SignInAsGuest());
    std::string uid = player.Game()->PlayerUID();
    player.End();
    unsetenv("TIDEWAKE_DEV");
    player.Begin();
    ASSERT_TRUE(player.SignInAsGuest());
    player.End();
    setenv("TIDEWAKE_DEV", "1", 1);
    player.Begin();
    EXPECT_TRUE(player.WaitFor([&] { return player.IsInRoom(); }) && player.Game()->PlayerUID() == uid);
    unsetenv("TIDEWAKE_DEV");
}

TEST(StartTest, ADevelopmentRunForgetsASavedLoginThatTheServerDoesNotKnow) {
    InProcessServer server;
    setenv("TIDEWAKE_DEV", "1", 1);
    ScriptedPlayer player;
    ASSERT_TRUE(player.SignInAsGuest());
    player.End();
    server.End();
    std::filesystem::remove_all(server.Folder());
    server.Start();
    player.Begin();
    EXPECT_TRUE(player.Tap("txt_backendReboot"));
    EXPECT_TRUE(player.Tap("CONNECT"));
    EXPECT_TRUE(player.SignInAsGuest());
    unsetenv("TIDEWAKE_DEV");
}

}
}
