// Whether this player gets push messages, and the question that some devices want answered first.
#pragma once

#include "app/notices/push_notifications_manager.h"
#include "engine/device/files.h"

namespace tidewake {

class GameMenuContext;

class PlayerNotificationsManager : public Component {
public:
    PlayerNotificationsManager& Setup(PushNotificationsManager& notifications);

    bool NeedUserPermission() const { return false; } // on phones that ask for it, true
    void OnPermissionAccepted() { Keep(1); }
    void OnPermissionRefused() { Keep(0); }
    bool IsPermissionGranted() const { return Preferences::GetInt(PermissionPrefKey) == 1; }
    bool IsPermissionAsked() const { return Preferences::HasKey(PermissionPrefKey); }
    void MaybeRegisterPushNotification();

protected:
    void OnDestroy() override;

private:
    static constexpr const char* PermissionPrefKey = "PushPermission-";
    void Keep(int answer);

    Weak<PushNotificationsManager> _notifications;
};

// Asks once, and only who has a friend to hear from.
struct PushNotificationsMenuController {
    static void MaybeAskForPushNotifications(GameMenuContext& context);
};

}
