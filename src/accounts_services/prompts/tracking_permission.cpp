#include "accounts_services/prompts/tracking_permission.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "engine/log.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"

namespace tidewake {

void IDFAPermissionPopupController::MaybeAskForPermission(GameMenuContext& context) {
    context.DoWhenReady([&context] {
        PlayerIDFAPermissionManager& permission = context.Game().Player().IDFAPermissionManager();
        if (!permission.CanAskIDFAPermission()) return;
        auto& popup =
            AlertPopup::Create(context.Canvas(), "txt_idfaPermissionTitle", "txt_idfaPermissionMessage", "", {});
        popup.Popup().AddButton("txt_idfaPermissionButtonContinue", [&context, &popup, &permission] {
            context.Canvas().Close(popup);
            if (!permission.IsStatusNotDetermined())
                return LogWarning("The game shouldn't have asked for IDFA permission");
            permission.AskIDFAPermission();
        });
        context.Canvas().Push(popup);
    });
}

}
