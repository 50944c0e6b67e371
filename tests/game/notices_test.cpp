// Notices while the game is away, on a machine whose desktop shows none; and where push messages go.

#include "app/notices/local_notifications_manager.h"
#include "app/notices/push_notifications_manager.h"
#include "tests/backend/backend_fixture.h"

namespace tidewake {
namespace {

class Holder : public Component {};

TEST(NoticesTest, AreDueOnlyWhileTheGameIsAway) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    Scene stage;
    LocalizationManager texts(nullptr);
    constexpr int64_t HOUR = 3600 * TICKS_PER_SECOND;
    GameDateTime clock(-HOUR); // the device's own is wrong
    SystemEvents system;
    auto& notices = NewChild<LocalNotificationsManager>(stage.Root()).Setup(texts, clock, system);
    auto& owner = NewChild<Holder>(stage.Root());
    double delay = 0;
    notices.RegisterScheduler(owner, [&] {
        DateTime due = clock.UtcNow().AddSeconds(delay);
        return std::vector{LocalNotificationData{due, "", "chest", {}}, {due, "", "", {}}, {due, "come", "back", {}}};
    });

    LogCapture log;
    auto away = [&](int times) {
        for (int i = 0; i < times; ++i) system.SystemPauseEvent.Raise();
        stage.RunFrame(0.1);
        system.SystemResumeEvent.Raise();
    };
    away(2);                                                              // the second time in place of the first
    EXPECT_EQ(log.Count(LogLevel::Information), 4 + 1 + 1) << log.Text(); // and once that nobody shows them
    EXPECT_TRUE(log.Has(": chest") && log.Has(": come, back") && log.Has("No service shows notices"));
    EXPECT_TRUE(log.Has("No longer wait: 2 notices")) << log.Text();

    delay = 3600;
    away(1);
    delay = 0;
    stage.RunFrame(0.1);
    owner.Object().Destroy();
    stage.Release();
    away(1);
    EXPECT_EQ(log.Count(LogLevel::Information), 9) << log.Text();
    EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 0) << log.Text();
}

struct PushTest : BackendTest {};

TEST_F(PushTest, ATokenThatTheBackendNeverHeardOfIsReplaced) {
    auto& push = NewChild<PushNotificationsManager>(Context);
    int tokens = 0;
    push.TokenReceivedEvent().Join(Context, [&](auto&) { ++tokens; });
    push.Connect(PushAPI(*Context.Manager));
    AnswerWith(404);
    push.Register();
    EXPECT_TRUE(Until([&] { return tokens == 2; }));

    // One that was known has given way to another device of the same player.
    for (int status : {200, 404}) {
        AnswerWith(status, "{}");
        std::string asked;
        EXPECT_TRUE(Until([&] { return std::ranges::count(asked += TakeRequests(), '\n') > 2; }));
    }
    EXPECT_EQ(tokens, 2);
}

}
}
