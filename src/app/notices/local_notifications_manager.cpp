#include "app/notices/local_notifications_manager.h"

#include "app/notices/local_notifications_desktop.h"
#include "common/game_date_time.h"
#include "engine/scene.h"

namespace tidewake {

LocalNotificationsManager& LocalNotificationsManager::Setup(LocalizationManager& localizationManager,
                                                            const GameDateTime& time, SystemEvents& systemEvents) {
    _localizationManager = &localizationManager;
    _time = &time;
    _localNotifications = &NewChild<LocalNotificationsDesktop>(*this);
    systemEvents.SystemPauseEvent.Join(*this, &LocalNotificationsManager::ScheduleNotifications);
    systemEvents.SystemResumeEvent.Join(*this, &LocalNotificationsManager::CancelNotifications);
    CancelNotifications();
    return *this;
}

void LocalNotificationsManager::RegisterScheduler(const Tracked& owner, NotificationSheculer scheduler) {
    _schedulers.emplace_back(owner, std::move(scheduler));
}

void LocalNotificationsManager::ScheduleIfAway() {
    if (Scene().IsPaused()) ScheduleNotifications();
}

void LocalNotificationsManager::ScheduleNotifications() {
    CancelNotifications();
    std::erase_if(_schedulers, [](auto& entry) { return !entry.first.Live(); });
    for (auto& [owner, scheduler] : _schedulers)
        for (auto& data : scheduler()) ScheduleNotification(std::move(data));
}

void LocalNotificationsManager::ScheduleNotification(LocalNotificationData data) {
    if (data.Title.empty() && data.Message.empty()) return;
    data.FireDate = _time->OnDevice(data.FireDate);
    data.Title = _localizationManager->GetString(data.Title);
    data.Message = data.MessageArgs.empty() ? _localizationManager->GetString(data.Message)
                                            : _localizationManager->GetString(data.Message, data.MessageArgs);
    _localNotifications->ScheduleNotifications(data);
}

}
