// Locks a folder for one server. Servers keep players' goods in memory, so with two on one database, players could
// spend the same goods twice.
#pragma once

#include "server/store.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace tidewake::server {

class FolderLock {
public:
    explicit FolderLock(const std::string& folder) // throws a StoreError that explains why
        : _file(open((folder + "/server.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        if (_file >= 0 && !flock(_file, LOCK_EX | LOCK_NB)) return; // the system releases the lock even after a crash
        std::string reason = std::strerror(errno);
        bool isTaken = errno == EWOULDBLOCK;
        if (_file >= 0) close(_file);
        throw StoreError(isTaken ? "A server is already running in " + folder +
                                       ". Stop it first, or use --data to give this one another folder."
                                 : "Cannot lock " + folder + ": " + reason);
    }
    ~FolderLock() { close(_file); }
    FolderLock(const FolderLock&) = delete;

private:
    int _file;
};

}
