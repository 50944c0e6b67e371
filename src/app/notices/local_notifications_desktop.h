// The notices of a desktop. It keeps none for a program that has ended, so each is shown when it is due while the game
// runs in the background.
#pragma once

#include "app/notices/local_notifications_manager.h"

namespace tidewake {

class LocalNotificationsDesktop : public Component, public ILocalNotifications {
public:
    void ScheduleNotifications(const LocalNotificationData& data) override;
    void CancelNotifications() override; // also what an earlier run has left on the screen

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void SaveNotificationIds();

    std::vector<LocalNotificationData> _waiting;
    std::vector<uint32_t> _notificationIds; // shown and not yet taken back
};

}
