// Notices that the device shows while the player is away. They are asked for when the game is left and taken back when
// the player returns, so they always speak of how things stood.
#pragma once

#include "app/shell/system_events.h"
#include "engine/component.h"

namespace tidewake {

class GameDateTime;

struct LocalNotificationData {
    DateTime FireDate;          // UTC
    std::string Title, Message; // text keys; the device gets the texts
    std::vector<TextArg> MessageArgs;
    int BadgeNumber = 0;
};

class ILocalNotifications { // the device's side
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
    void RegisterScheduler(const Tracked& owner, NotificationSheculer scheduler); // until the owner goes
    void ScheduleIfAway(); // for who learns what there is to tell only after the player has left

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
