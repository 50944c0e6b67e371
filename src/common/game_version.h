// The version of the game. Each server and each set of game data is made for one version.
//
// When you change the messages between client and server, the build fails and shows their new checksum. Enter it as
// MESSAGES. If older games would misread the new messages (protocol/wire.fbs explains when), raise the version too,
// unless nobody outside your team has the current version yet. Players with an older game are then told to update, and
// whoever runs a server must tell its proxy the new version (see docs/hosting.md). Raise the version for new fish, seas
// and gear as well, because older games have no drawings for them.
#pragma once

#include <cstdint>
#include <string>

namespace tidewake {

struct GameVersion {
    static std::string GetGameVersion() { return "1.1.0"; }
    static constexpr uint16_t MESSAGES = 31693; // checksum of the messages, see above
    static std::string GetBuildNumber();        // number of commits; "unknown" if the build had no git history
    static std::string GetVersionAndBuild() { return GetGameVersion() + "." + GetBuildNumber(); }
};

}
