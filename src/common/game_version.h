// Which version of the game this is. Servers and game data are made for one version each.
#pragma once

#include <string>

namespace tidewake {

struct GameVersion {
    static std::string GetGameVersion() { return "1.0.0"; }
    static std::string GetBuildNumber(); // grows with every change; "unknown" when the build left none
    static std::string GetVersionAndBuild() { return GetGameVersion() + "." + GetBuildNumber(); }
};

}
