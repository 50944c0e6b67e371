// Notifications that the device shows while the player is away. They are scheduled when the game is paused and
// cancelled when it resumes, so they always match the latest state of the game.
#pragma once

#include "app/shell/system_events.h"
#include "engine/component.h"

namespace tidewake {

class GameDateTime;

struct LocalNotificationData {
    DateTime FireDate;          // UTC
    std::string Title, Message; // text keys; the device gets the translated texts
    std::vector<TextArg> MessageArgs;
    int BadgeNumber = 0;
};

class ILocalNotifications { // the device's notification service
public:
    virtual ~ILocalNotifications() = default;
    virtual void ScheduleNotifications(const LocalNotificationData& data) = 0;
    virtual void CancelNotifications() = 0;
};

class LocalNotificationsManager : public Component {
public:
    using NotificationSheculer = std::function<std::vector<LocalNotificationData>()>;

    LocalNotificationsManager& Setup(LocalizationManager& localizationManager, const GameDateTime& time,
                                     SystemEvents& systemEvents);
    // Registers a function that returns notifications to schedule. Until its owner is destroyed, it is called whenever
    // the game is paused, and by ScheduleIfAway.
    void RegisterScheduler(const Tracked& owner, NotificationSheculer scheduler);
    // Call this when new data for notifications has arrived. If the game is paused, all notifications are scheduled
    // again.
    void ScheduleIfAway();

private:
    void ScheduleNotifications();
    void ScheduleNotification(LocalNotificationData data);
    void CancelNotifications() { _localNotifications->CancelNotifications(); }

    LocalizationManager* _localizationManager = nullptr;
    const GameDateTime* _time = nullptr;
    ILocalNotifications* _localNotifications = nullptr;
    std::vector<std::pair<Weak<const Tracked>, NotificationSheculer>> _schedulers;
};

}
