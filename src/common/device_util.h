// What kind of phone this is, and its browser.
#pragma once

#include <functional>
#include <span>
#include <string>

namespace tidewake {

class Component;

struct DeviceUtil {
    static std::string ModelName();  // never empty
    static std::string SystemName(); // with its version
    static void AddNotchDevices(std::span<const std::string> modelNames);
    static bool HasNotch();
    // Opens web and mail addresses in the player's own program for them, and refuses anything else.
    static void OpenLink(Component& asker, const std::string& address, std::function<void()> onNothingOpens);
    static std::string WebPage(const std::string& path); // of the product; its address is the installation's setting
};

}
