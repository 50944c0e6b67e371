#include "server/daily_copy.h"

#include "common/localization.h"
#include "engine/log.h"
#include "server/store.h"

#include <filesystem>

namespace tidewake::server {

namespace fs = std::filesystem;

static std::vector<fs::path> CopiesIn(const std::string& folder, const char* extension) {
    std::vector<fs::path> copies;
    std::error_code error;
    for (auto& file : fs::directory_iterator(folder, error))
        if (file.path().filename().string().starts_with("copy-") && file.path().extension() == extension)
            copies.push_back(file.path());
    return copies;
}

static void DeleteUnfinished(const std::string& folder) {
    std::error_code error;
    for (auto& part : CopiesIn(folder, ".part")) fs::remove(part, error);
}

static void Copy(const std::string& folder, const fs::path& path) {
    constexpr size_t KEPT = 3;
    try {
        std::string database = folder + "/server.db", part = path.string() + ".part";
        // A copy must not take the room that the players' next deeds need.
        if (fs::space(folder).available < 2 * fs::file_size(database)) throw StoreError("the disk is nearly full");
        Store(database).Change("VACUUM INTO ?", {part}); // a damaged one doesn't even open
        fs::rename(part, path);
        auto copies = CopiesIn(folder, ".db");
        // By their dates. Those of days to come are from a clock that was wrong.
        std::ranges::sort(copies, std::greater(), [&](auto& copy) { return std::pair(copy <= path, copy); });
        for (size_t i = KEPT; i < copies.size(); ++i) fs::remove(copies[i]);
    } catch (const std::exception& error) {
        LogError(std::string("There is no copy of today's database: ") + error.what());
        DeleteUnfinished(folder);
    }
}

DailyCopy::DailyCopy(std::string folder) : _folder(std::move(folder)) {
    DeleteUnfinished(_folder);
    // The copies of a new database would push those of the lost one out.
    if (!fs::exists(_folder + "/server.db") && !CopiesIn(_folder, ".db").empty())
        throw StoreError("There is no server.db in " + _folder +
                         ", but there are copies of it. Rename the newest copy-*.db there to server.db, or move them "
                         "all away to begin with nothing.");
}

void DailyCopy::Make() {
    std::string path = _folder + "/copy-" + TimeUtil::Format(DateTime::UtcNow()).substr(0, 10) + ".db";
    if (!fs::exists(path)) _worker = std::jthread([folder = _folder, path] { Copy(folder, path); });
}

}
