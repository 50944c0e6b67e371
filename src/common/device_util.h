// Facts about the device, and links that open in its browser or mail program.
#pragma once

#include <functional>
#include <span>
#include <string>

namespace tidewake {

class Component;

struct DeviceUtil {
    static std::string ModelName();  // never empty
    static std::string SystemName(); // operating system with its version
    static void AddNotchDevices(std::span<const std::string> modelNames);
    static bool HasNotch();
    // Opens a web or mail address in the player's browser or mail program, and refuses other kinds of address. Calls
    // onNothingOpens if nothing has been opened.
    static void OpenLink(Component& asker, const std::string& address, std::function<void()> onNothingOpens);
    static std::string WebPage(const std::string& path); // address of a page on the game's website; see Setting::WEB
};

}
