#include "gamedata/signing_key.h"

#include "common/hashing.h"
#include "engine/log.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace tidewake {

constexpr size_t LENGTH = 64;

static std::string PathIn(const std::string& folder) { return folder + "/signing.key"; }

static bool Use(const std::string& folder) {
    char key[LENGTH];
    errno = 0; // stays 0 if the file exists but is incomplete
    int file = open(PathIn(folder).c_str(), O_RDONLY | O_CLOEXEC);
    bool isWhole = file >= 0 && read(file, key, LENGTH) == ssize_t(LENGTH);
    if (file >= 0) close(file);
    if (isWhole) Hashing::SetKey(std::string(key, LENGTH));
    return isWhole;
}

bool SigningKey::Load(const std::string& folder) {
    if (Use(folder)) return true;
    std::string reason = errno ? std::strerror(errno) : "it is not whole";
    LogError("Cannot read the key of the game data, " + PathIn(folder) + ": " + reason);
    return false;
}

bool SigningKey::LoadOrMake(const std::string& folder) {
    if (Use(folder)) return true;
    std::string unfinished = PathIn(folder) + ".new"; // renamed once it is complete, so that nobody reads half a key
    unlink(unfinished.c_str());
    int file = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file >= 0) {
        bool isWritten = write(file, Hashing::RandomText(LENGTH).data(), LENGTH) == ssize_t(LENGTH);
        if (close(file) == 0 && isWritten) std::rename(unfinished.c_str(), PathIn(folder).c_str());
    }
    return Load(folder);
}

}
