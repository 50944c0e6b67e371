#include "common/device_util.h"

#include "engine/device/files.h"
#include "engine/log.h"
#include "engine/net/url.h"
#include "engine/scene.h"
#include "engine/setting.h"

#include <cstdlib>
#include <set>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

namespace tidewake {

namespace {

std::set<std::string>& NotchPhoneModelNames() {
    static std::set<std::string> names{"iPhone10,3", "iPhone10,6", "iPhone11,2", "iPhone11,4", "iPhone11,6",
                                       "iPhone11,8", "iPhone12,1", "iPhone12,3", "iPhone12,5", "iPhone13,1",
                                       "iPhone13,2", "iPhone13,3", "iPhone13,4"};
    return names;
}

}

std::string DeviceUtil::WebPage(const std::string& path) {
    const char* address = std::getenv(Setting::WEB);
    return (address ? address : "https://tidewake.example") + path;
}

std::string DeviceUtil::ModelName() {
    auto name = Files::Read("/sys/devices/virtual/dmi/id/product_name");
    std::string model = name ? name->substr(0, name->find('\n')) : "";
    return model.empty() ? "Computer" : model;
}

std::string DeviceUtil::SystemName() {
    constexpr std::string_view KEY = "PRETTY_NAME=\"";
    std::string release = Files::Read("/etc/os-release").value_or("");
    size_t start = release.find(KEY);
    if (start == release.npos) return "Linux";
    start += KEY.size();
    return release.substr(start, release.find('"', start) - start);
}

void DeviceUtil::AddNotchDevices(std::span<const std::string> modelNames) {
    NotchPhoneModelNames().insert(modelNames.begin(), modelNames.end());
}

// Setting::NOTCH makes any device count as a phone with a notch, to try out the layouts.
bool DeviceUtil::HasNotch() {
    static const bool pretends = std::getenv(Setting::NOTCH);
    static const std::string model = ModelName();
    return pretends || NotchPhoneModelNames().count(model);
}

static bool IsLink(const std::string& address) {
    bool web = address.starts_with("https://") || address.starts_with("http://"), mail = address.starts_with("mailto:");
    bool clean = std::none_of(address.begin(), address.end(), [](char c) { return uint8_t(c) <= ' '; });
    return clean && (mail || (web && Url::Parse(address)));
}

void DeviceUtil::OpenLink(Component& asker, const std::string& address, std::function<void()> onNothingOpens) {
    auto fail = [asker = Weak<Component>(asker), address, onNothingOpens] {
        LogWarning("Nothing here opens " + address);
        Scene::Post(asker, onNothingOpens);
    };
    // The address is passed as an argument and not through a shell, so it cannot contain commands.
    const char* arguments[] = {"xdg-open", address.c_str(), nullptr};
    pid_t process;
    if (!IsLink(address) ||
        posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ))
        return fail();
    std::thread waiting([process, fail] { // xdg-open exits with an error if no program opens the address
        int status = 0;
        if (waitpid(process, &status, 0) == process && status) fail();
    });
    waiting.detach();
}

}
