#include "hud/menu/sharing_util.h"

#include "common/device_util.h"
#include "engine/device/device_input.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/toast_notifications.h"

namespace tidewake {

// A computer has no share sheet, but what is on its clipboard can be pasted to anybody.
static void Share(GameMenuContext& context, const std::string& text, const char* title, const char* icon) {
    DeviceInput::SetClipboard(text);
    context.Toasts().MaybeShowToast(ToastNotificationWidget::Create(title, text, icon));
}

void SharingUtil::ShareText(GameMenuContext& context, const std::string& text) {
    if (text.empty()) return LogWarning("Can't share an empty text");
    Share(context, text, "txt_toastSharedTitle", "Icons/iconFriendsPrefab");
}

void SharingUtil::ShareImage(GameMenuContext& context, const std::string& imagePath) {
    if (imagePath.empty() || !Files::Exists(imagePath)) return LogWarning("Invalid image path: " + imagePath);
    Share(context, imagePath, "txt_toastPhotoSavedTitle", "Icons/iconFishBookPrefab"); // where to find it
}

void SharingUtil::OpenLink(OrvelCanvas& canvas, const std::string& address) {
    DeviceUtil::OpenLink(canvas, address, [&canvas, address] {
        bool isMail = address.starts_with("mailto:");
        std::string shown = isMail ? address.substr(7, address.find('?') - 7) : address;
        DeviceInput::SetClipboard(shown);
        MessagePopup::Show(canvas, "txt_linkCopiedTitle", "txt_linkCopiedMessage", {Typed{shown}});
    });
}

}
