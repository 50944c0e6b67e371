// Schedules a notification that invites the player back after a week away.
#pragma once

#include "app/notices/local_notifications_manager.h"
#include "common/game_date_time.h"

namespace tidewake {

class AppNotificationScheduler : public Component {
public:
    AppNotificationScheduler& Setup(LocalNotificationsManager& notificationsManager, const GameDateTime& time) {
        notificationsManager.RegisterScheduler(*this, [&time] {
            constexpr int64_t WEEK = 7LL * 24 * 3600 * 10'000'000; // in ticks of 100 ns
            return std::vector{LocalNotificationData{
                {time.UtcNow().Ticks + WEEK}, "txt_notificationComeBackTitle", "txt_notificationComeBackMsg", {}}};
        });
        return *this;
    }
};

}
