#include "hud/menu/sharing_util.h"

#include "common/date_time.h"
#include "common/device_util.h"
#include "engine/device/device_input.h"
#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/net/url.h"
#include "hud/widgets/popups.h"

#include <filesystem>

namespace tidewake {

// Copies the text, because desktops have no share sheet. Players can then paste it wherever they like.
static void Share(OrvelCanvas& canvas, const std::string& copied, const char* title, const char* message,
                  std::string shown) {
    DeviceInput::SetClipboard(copied);
    MessagePopup::Show(canvas, title, message, {Typed{std::move(shown)}});
}

// Returns the last three folders of the path, such as "Pictures › Tidewake › Photos".
static std::string FolderOf(const std::string& file) {
    auto folder = std::filesystem::path(file).parent_path();
    std::string shown = folder.filename();
    for (int above = 0; above < 2 && (folder = folder.parent_path()).has_filename(); ++above)
        shown = folder.filename().string() + " › " + shown;
    return shown;
}

void SharingUtil::ShareText(OrvelCanvas& canvas, const std::string& text) {
    if (text.empty()) return LogWarning("Can't share an empty text");
    Share(canvas, text, "txt_linkCopiedTitle", "txt_sharedMessage", text);
}

void SharingUtil::ShareImage(OrvelCanvas& canvas, const std::string& imagePath) {
    std::optional<std::string> image = Files::Read(imagePath);
    if (!image) return LogWarning("Invalid image path: " + imagePath);
    // Share a copy, because the next photo may replace this one.
    std::filesystem::path copy = imagePath;
    copy.replace_filename(copy.stem().string() + "-" + std::to_string(DateTime::UtcNow().UnixSeconds()) + ".jpg");
    Share(canvas, Files::Write(copy, *image) ? copy.string() : imagePath, "txt_photoSavedTitle",
          "txt_photoSavedMessage", FolderOf(imagePath));
}

void SharingUtil::OpenLink(OrvelCanvas& canvas, const std::string& address) {
    DeviceUtil::OpenLink(canvas, address, [&canvas, address] {
        bool isMail = address.starts_with("mailto:");
        std::string shown = isMail ? address.substr(7, address.find('?') - 7) : address;
        if (shown.empty()) // a mail without a recipient: copy its text instead
            shown = PercentDecode(address.substr(address.find("body=") + 5));
        DeviceInput::SetClipboard(shown);
        MessagePopup::Show(canvas, "txt_linkCopiedTitle", "txt_linkCopiedMessage", {Typed{shown}});
    });
}

}
