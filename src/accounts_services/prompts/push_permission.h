// Registers this player for push messages. On some devices, the player has to give permission first.
#pragma once

#include "app/notices/push_notifications_manager.h"
#include "engine/device/files.h"

namespace tidewake {

class GameMenuContext;

class PlayerNotificationsManager : public Component {
public:
    PlayerNotificationsManager& Setup(PushNotificationsManager& notifications);

    bool NeedUserPermission() const { return false; } // would be true on phones that require permission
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

// Asks the player once to allow push messages. Players without friends are not asked, because push messages are
// invitations from friends.
struct PushNotificationsMenuController {
    static void MaybeAskForPushNotifications(GameMenuContext& context);
};

}
