#include "hud/menu/sharing_util.h"

#include "app/session/game_context.h"
#include "common/device_util.h"
#include "common/localization.h"
#include "engine/device/device_input.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/toast_notifications.h"

#include <filesystem>

namespace tidewake {

// A computer has no share sheet, but what is on its clipboard can be pasted to anybody.
static void Share(GameMenuContext& context, const std::string& copied, const char* title, std::string shown,
                  const char* icon) {
    DeviceInput::SetClipboard(copied);
    context.Toasts().MaybeShowToast(ToastNotificationWidget::Create(title, std::move(shown), icon));
}

// As a file manager shows it, from the third folder on
static std::string FolderOf(const std::string& file) {
    auto folder = std::filesystem::path(file).parent_path();
    std::string shown = folder.filename();
    for (int above = 0; above < 2 && (folder = folder.parent_path()).has_filename(); ++above)
        shown = folder.filename().string() + " › " + shown;
    return shown;
}

void SharingUtil::ShareText(GameMenuContext& context, const std::string& text) {
    if (text.empty()) return LogWarning("Can't share an empty text");
    Share(context, text, "txt_toastSharedTitle", text, "Icons/iconFriendsPrefab");
}

void SharingUtil::ShareImage(GameMenuContext& context, const std::string& imagePath) {
    if (imagePath.empty() || !Files::Exists(imagePath)) return LogWarning("Invalid image path: " + imagePath);
    Share(context, imagePath, "txt_toastPhotoSavedTitle",
          context.Game().Localization().GetString("txt_toastPhotoSavedFolder", {Typed{FolderOf(imagePath)}}),
          "Icons/iconFishBookPrefab");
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
