// Hands things over to other programs: texts and photos to share, web pages and e-mails to open. If the device has no
// program for them, they are copied to the clipboard, and a message says so.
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
