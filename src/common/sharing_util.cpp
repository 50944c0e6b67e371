#include "common/sharing_util.h"

#include "engine/device/device_input.h"
#include "engine/device/files.h"
#include "engine/log.h"

namespace tidewake {

void SharingUtil::ShareText(const std::string& text) {
    if (text.empty()) return LogWarning("Can't share an empty text");
    Share(text, "");
}

void SharingUtil::ShareImage(const std::string& imagePath, const std::string& caption) {
    if (imagePath.empty() || !Files::Exists(imagePath)) return LogWarning("Invalid image path: " + imagePath);
    Share(caption, imagePath);
}

// A computer has no share sheet: the text goes to the clipboard, from where it can be pasted to anybody.
void SharingUtil::Share(const std::string& text, const std::string& imagePath) {
    DeviceInput::SetClipboard(imagePath.empty() ? text : text + "\n" + imagePath);
    LogInformation("Shared to the clipboard: " + text + (imagePath.empty() ? "" : " with " + imagePath));
}

}
