#include "common/game_version.h"

#include "engine/device/files.h"

namespace tidewake {

std::string GameVersion::GetBuildNumber() {
    std::string number = Files::Read(Files::GameDataFolder() + "/BuildNumber").value_or("");
    std::erase(number, '\n');
    return number.empty() ? "unknown" : number;
}

}
