// The game's folders, and files that are written completely or not at all.
#pragma once

#include "engine/standard.h"

namespace tidewake {

struct Files {
    static std::string AssetsFolder();   // fonts, pictures, sounds
    static std::string GameDataFolder(); // the tables that come with the game
    static std::string DataFolder();     // what players and servers save; created if missing

    // Returns the content of a file, or nothing and the reason if it can't be read.
    static std::optional<std::string> Read(const std::string& path, std::string* reason = nullptr);
    // After a crash or a power cut, the file has either its old or its new content, never a part of it. Returns false,
    // with the reason, if the file can't be written.
    static bool Write(const std::string& path, std::string_view bytes, std::string* reason = nullptr);
    static void DeleteDrafts(const std::string& folder); // deletes what Write left unfinished when a program crashed
    static bool Exists(const std::string& path);
    static void Delete(const std::string& path);
};

// Small settings by key, saved in the data folder. Commit writes changes to disk, together with secrets that
// SecureStorage could not write before.
class Preferences {
public:
    static std::string GetString(const std::string& key, const std::string& otherwise = "");
    static int GetInt(const std::string& key, int otherwise = 0);
    static void SetString(const std::string& key, std::string value);
    static void SetInt(const std::string& key, int value);
    static bool HasKey(const std::string& key);
    static void DeleteKey(const std::string& key);
    static bool Commit(); // false, with the reason in the log, if something can't be written
    static void Reload(); // discards changes that were not committed
};

}
