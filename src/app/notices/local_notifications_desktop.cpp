#include "app/notices/local_notifications_desktop.h"

#include "engine/device/desktop_notices.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "engine/log.h"

namespace tidewake {

namespace {
constexpr const char* NotificationPrefsId = "notificationIds";
}

void LocalNotificationsDesktop::OnCreate() {
    if (std::string ids = Preferences::GetString(NotificationPrefsId); !ids.empty()) FromJson(ids, _notificationIds);
}

void LocalNotificationsDesktop::ScheduleNotifications(const LocalNotificationData& data) {
    LogInformation("Notification scheduled for " + TimeUtil::Format(data.FireDate) + ": " + data.Title +
                   (data.Title.empty() ? "" : ", ") + data.Message);
    _waiting.push_back(data);
}

void LocalNotificationsDesktop::OnUpdate() {
    if (_waiting.empty()) return;
    std::erase_if(_waiting, [this, now = DateTime::UtcNow()](const LocalNotificationData& data) {
        if (data.FireDate > now) return false;
        if (auto id = DesktopNotices::Show(data.Title.empty() ? "Tidewake" : data.Title, data.Message)) {
            _notificationIds.push_back(*id);
            SaveNotificationIds();
        }
        return true;
    });
}

void LocalNotificationsDesktop::CancelNotifications() {
    if (!_waiting.empty()) LogInformation("Canceled notifications: " + std::to_string(_waiting.size()));
    _waiting.clear();
    if (_notificationIds.empty()) return;
    for (uint32_t id : _notificationIds) DesktopNotices::TakeBack(id);
    _notificationIds.clear();
    SaveNotificationIds();
}

void LocalNotificationsDesktop::SaveNotificationIds() {
    Preferences::SetString(NotificationPrefsId, ToJson(_notificationIds));
    Preferences::Commit();
}

}
