// Notifications on a desktop, which can't schedule them for a program that has ended. So the game shows each one itself
// when it is due, as long as it still runs in the background.
#pragma once

#include "app/notices/local_notifications_manager.h"

namespace tidewake {

class LocalNotificationsDesktop : public Component, public ILocalNotifications {
public:
    void ScheduleNotifications(const LocalNotificationData& data) override;
    void CancelNotifications() override; // also removes those that an earlier run left on the screen

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void SaveNotificationIds();

    std::vector<LocalNotificationData> _waiting;
    std::vector<uint32_t> _notificationIds; // shown, and not yet removed by the game
};

}
