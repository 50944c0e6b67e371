// Notifications while the game is paused, on a machine whose desktop shows none, and the tokens for push messages.

#include "app/notices/local_notifications_manager.h"
#include "app/notices/push_notifications_manager.h"
#include "tests/backend/backend_fixture.h"

namespace tidewake {
namespace {

class Holder : public Component {};

TEST(NoticesTest, PhoneNotificationsAppearOnlyWhileTheGameIsInTheBackground) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    Scene scene;
    LocalizationManager texts(nullptr);
    constexpr int64_t HOUR = 3600 * TICKS_PER_SECOND;
    GameDateTime clock(-HOUR); // the device's clock is an hour off
    SystemEvents system;
    auto& notices = NewChild<LocalNotificationsManager>(scene.Root()).Setup(texts, clock, system);
    auto& owner = NewChild<Holder>(scene.Root());
    double delay = 0;
    notices.RegisterScheduler(owner, [&] {
        DateTime due = clock.UtcNow().AddSeconds(delay);
        return std::vector{LocalNotificationData{due, "", "chest", {}}, {due, "", "", {}}, {due, "come", "back", {}}};
    });

    LogCapture log;
    auto away = [&](int times) {
        for (int i = 0; i < times; ++i) system.SystemPauseEvent.Raise();
        scene.RunFrame(0.1);
        system.SystemResumeEvent.Raise();
    };
    away(2); // the second pause replaces the notices of the first
    // The log has two notices for each pause, one line about the two that were cancelled, and one about the missing
    // service.
    EXPECT_EQ(log.Count(LogLevel::Information), 4 + 1 + 1) << log.Text();
    EXPECT_TRUE(log.Has(": chest") && log.Has(": come, back") && log.Has("No notification service"));
    EXPECT_TRUE(log.Has("Canceled notifications: 2")) << log.Text();

    delay = 3600;
    away(1);
    delay = 0;
    scene.RunFrame(0.1);
    owner.Object().Destroy();
    scene.Release();
    away(1);
    EXPECT_EQ(log.Count(LogLevel::Information), 9) << log.Text();
    EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 0) << log.Text();
}

struct PushTest : BackendTest {};

TEST_F(PushTest, TheClientRequestsANewPushTokenIfTheServerRejectsTheFirst) {
    auto& push = NewChild<PushNotificationsManager>(Context);
    int tokens = 0;
    push.TokenReceivedEvent().Join(Context, [&](auto&) { ++tokens; });
    push.Connect(PushAPI(*Context.Manager));
    AnswerWith(404);
    push.Register();
    EXPECT_TRUE(Until([&] { return tokens == 2; }));

    // If the backend no longer knows a token that it has accepted before, the player has moved to another device. The
    // client must then keep its token.
    for (int status : {200, 404}) {
        AnswerWith(status, "{}");
        std::string asked;
        EXPECT_TRUE(Until([&] { return std::ranges::count(asked += TakeRequests(), '\n') > 2; }));
    }
    EXPECT_EQ(tokens, 2);
}

}
}
