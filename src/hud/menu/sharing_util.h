// What leaves the game: texts and photos for friends, pages and mails. Where the device has no program for it, it goes
// to the clipboard, and the player is told.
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
