// Shares texts and photos, and opens web pages and e-mails in other programs. Shared texts and the paths of photos are
// copied to the clipboard, and so are addresses if the device has no program to open them. A message tells the player
// what has been copied.
#pragma once

#include <string>

namespace tidewake {

class OrvelCanvas;

struct SharingUtil {
    static void ShareText(OrvelCanvas& canvas, const std::string& text);
    static void ShareImage(OrvelCanvas& canvas, const std::string& imagePath);
    static void OpenLink(OrvelCanvas& canvas, const std::string& address);
};

}
