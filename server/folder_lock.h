// Holds a folder for one server alone: two on one database would each give away what both remember.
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
    explicit FolderLock(const std::string& folder) // throws a StoreError that tells a person what to do
        : _file(open((folder + "/server.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        if (_file >= 0 && !flock(_file, LOCK_EX | LOCK_NB)) return; // until this process ends, however it does
        std::string reason = std::strerror(errno);
        bool isTaken = errno == EWOULDBLOCK;
        if (_file >= 0) close(_file);
        throw StoreError(isTaken ? "A server is running in " + folder +
                                       " already. End it first, or give this one a folder of its own with --data."
                                 : "Cannot lock " + folder + ": " + reason);
    }
    ~FolderLock() { close(_file); }
    FolderLock(const FolderLock&) = delete;

private:
    int _file;
};

}
