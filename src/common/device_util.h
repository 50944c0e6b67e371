// What kind of phone this is, and its browser.
#pragma once

#include <span>
#include <string>

namespace tidewake {

struct DeviceUtil {
    static std::string ModelName(); // never empty
    static void AddNotchDevices(std::span<const std::string> modelNames);
    static bool HasNotch();
    // Opens web and mail addresses in the player's own program for them; anything else is refused.
    static bool OpenLink(const std::string& address);
    static std::string WebPage(const std::string& path); // of the product; its address is the installation's setting
};

}
