// Which version of the game this is. Servers and game data are made for one version each.
//
// When the messages between client and server change, the compiler asks for their new sum. If older games would misread
// them (protocol/wire.fbs says when), raise the version too, unless nobody else has this one yet: the players are then
// told to update, and whoever runs a server lets its proxy know the new version (see the README). The same holds for
// new fish, seas and gear, which older games have no drawings for.
#pragma once

#include <cstdint>
#include <string>

namespace tidewake {

struct GameVersion {
    static std::string GetGameVersion() { return "1.1.0"; }
    static constexpr uint16_t MESSAGES = 31693; // their sum
    static std::string GetBuildNumber();        // grows with every change; "unknown" when the build left none
    static std::string GetVersionAndBuild() { return GetGameVersion() + "." + GetBuildNumber(); }
};

}
