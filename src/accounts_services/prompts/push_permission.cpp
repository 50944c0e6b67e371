#include "accounts_services/prompts/push_permission.h"

#include "accounts_services/friends/social_manager.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"

namespace tidewake {

PlayerNotificationsManager& PlayerNotificationsManager::Setup(PushNotificationsManager& notifications) {
    _notifications = notifications;
    if (!NeedUserPermission()) OnPermissionAccepted();
    MaybeRegisterPushNotification();
    return *this;
}

void PlayerNotificationsManager::Keep(int answer) {
    Preferences::SetInt(PermissionPrefKey, answer);
    Preferences::Commit();
}

void PlayerNotificationsManager::MaybeRegisterPushNotification() {
    if (IsPermissionGranted() && _notifications.Live()) _notifications->Register();
}

void PlayerNotificationsManager::OnDestroy() {
    if (_notifications.Live()) _notifications->Unregister();
}

void PushNotificationsMenuController::MaybeAskForPushNotifications(GameMenuContext& context) {
    PlayerNotificationsManager& permission = context.Game().Player().NotificationsManager();
    auto shallAsk = [&permission] { return permission.NeedUserPermission() && !permission.IsPermissionAsked(); };
    if (context.Game().SocialManager().GetFriends().empty() || !shallAsk()) return;
    context.DoWhenReady([&context, &permission, shallAsk] {
        if (!shallAsk()) return; // the player has answered by now
        auto refuse = [&permission] { permission.OnPermissionRefused(); };
        auto& popup = ConfirmationPopup::Show(context.Canvas(), "txt_pushActivationTitle", "txt_pushActivationMessage",
                                              "txt_pushActivationCancelLabel", refuse,
                                              "txt_pushActivationConfirmationLabel", [&permission] {
                                                  permission.OnPermissionAccepted();
                                                  permission.MaybeRegisterPushNotification();
                                              });
        popup.Popup().AddCloseButton([&context, &popup, refuse] {
            context.Canvas().Close(popup);
            refuse();
        });
    });
}

}
