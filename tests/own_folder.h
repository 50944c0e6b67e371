// A data folder that only this process uses. Tests run side by side, and each client saves settings, accounts and
// photos there.
#pragma once

#include "engine/device/files.h"

#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace tidewake {

inline const struct OwnFolder {
    OwnFolder() {
        if (std::getenv("TIDEWAKE_OWN_ADDRESS")) return; // a test has started this process and chosen its folder
        _path = Files::DataFolder() + "/" + std::to_string(getpid());
        setenv("TIDEWAKE_DATA", _path.c_str(), 1);
    }
    ~OwnFolder() {
        if (!_path.empty()) std::filesystem::remove_all(_path);
    }

private:
    std::string _path;
} OWN_FOLDER;

}
