#include "server/daily_backup.h"

#include "common/localization.h"
#include "engine/log.h"
#include "server/store.h"

#include <filesystem>
#include <fnmatch.h>

namespace tidewake::server {

namespace fs = std::filesystem;

static std::vector<fs::path> CopiesIn(const std::string& folder, const std::string& end) {
    std::vector<fs::path> copies;
    std::error_code error;
    std::string name = "copy-[0-9][0-9][0-9][0-9]-[0-9][0-9]-[0-9][0-9]" + end;
    for (auto& file : fs::directory_iterator(folder, error))
        if (!fnmatch(name.c_str(), file.path().filename().c_str(), 0)) copies.push_back(file.path());
    return copies;
}

static void Copy(const std::string& folder, const fs::path& path, std::stop_token end) {
    constexpr size_t KEPT = 3;
    try {
        Store(folder + "/server.db", end).CopyTo(path, end); // throws if the database is damaged
        auto copies = CopiesIn(folder, ".db");
        // Newest first. Copies with a future date were made while the clock was wrong, and come last.
        std::ranges::sort(copies, std::greater(), [&](auto& copy) { return std::pair(copy <= path, copy); });
        for (size_t i = KEPT; i < copies.size(); ++i) fs::remove(copies[i]);
    } catch (const std::exception& error) {
        if (!end.stop_requested()) LogError(std::string("Cannot make today's backup of the database: ") + error.what());
    }
}

DailyBackup::DailyBackup(std::string folder) : _folder(std::move(folder)) {
    for (auto& unfinished : CopiesIn(_folder, ".db.part")) fs::remove(unfinished);
    // If the database is lost but there are copies of it, don't start with an empty database. Its daily copies would
    // soon replace those of the lost one.
    fs::path database = _folder + "/server.db";
    if ((!fs::exists(database) || fs::is_empty(database)) && !CopiesIn(_folder, ".db").empty())
        throw StoreError("server.db is missing or empty in " + _folder +
                         ", but there are copies of it. To restore the newest copy-*.db, rename it to server.db. To "
                         "start with an empty database, move all copies out of the folder.");
}

void DailyBackup::Make() {
    std::string path = _folder + "/copy-" + TimeUtil::Format(DateTime::UtcNow()).substr(0, 10) + ".db";
    // Replacing a thread that is still copying would block the server until the copy is complete.
    if (fs::exists(path) || _isBusy.exchange(true)) return;
    _worker = std::jthread([this, path] {
        Copy(_folder, path, _end.get_token());
        _isBusy = false;
    });
}

}
