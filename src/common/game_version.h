// The version of the game. Each server and each set of game data is made for one version.
//
// When you change the messages between client and server, the build fails and shows their new checksum. Enter it as
// MESSAGES. Also raise the version in two cases:
// - Older games would misread the new messages (protocol/wire.fbs explains when).
// - There are new fish, seas or gear, for which older games have no drawings.
// Players with an older game are then told to update, and hosts of servers on the internet must add an address for the
// new version (see docs/hosting.md). If nobody outside your team has the current version yet, you can keep the version.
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
