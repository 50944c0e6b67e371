// Desktop notifications. A desktop can't schedule notifications for a program that has ended. So the game shows each
// notification itself when it is due, as long as the game is running.
#pragma once

#include "app/notices/local_notifications_manager.h"

namespace tidewake {

class LocalNotificationsDesktop : public Component, public ILocalNotifications {
public:
    void ScheduleNotifications(const LocalNotificationData& data) override;
    void CancelNotifications() override; // also removes notifications that an earlier run left on the screen

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void SaveNotificationIds();

    std::vector<LocalNotificationData> _waiting;
    std::vector<uint32_t> _notificationIds; // notifications on the screen that the game hasn't removed yet
};

}
