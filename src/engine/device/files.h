// The folders the game knows, and files that are written whole or not at all.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct Files {
    static std::string AssetsFolder();   // fonts, pictures, sounds
    static std::string GameDataFolder(); // the data the game came with
    static std::string DataFolder();     // what the player leaves behind; made when missing

    // None, with the reason, when it cannot be read
    static std::optional<std::string> Read(const std::string& path, std::string* reason = nullptr);
    // A crash or a power cut leaves the old file or the new one, never a half. False, with the reason, when it failed.
    static bool Write(const std::string& path, std::string_view bytes, std::string* reason = nullptr);
    static void DeleteDrafts(const std::string& folder); // of files that a program was writing when it was killed
    static bool Exists(const std::string& path);
    static void Delete(const std::string& path);
};

// Small settings by key, kept in the data folder. Changes reach the disk with Commit, and so do secrets that a full
// disk did not take before.
class Preferences {
public:
    static std::string GetString(const std::string& key, const std::string& otherwise = "");
    static int GetInt(const std::string& key, int otherwise = 0);
    static void SetString(const std::string& key, std::string value);
    static void SetInt(const std::string& key, int value);
    static bool HasKey(const std::string& key);
    static void DeleteKey(const std::string& key);
    static bool Commit(); // false, with the reason in the log, as long as something cannot be kept
    static void Reload(); // forgets what was not committed
};

}
