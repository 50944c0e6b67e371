#include "server/daily_copy.h"

#include "common/localization.h"
#include "engine/log.h"
#include "server/store.h"

#include <filesystem>

namespace tidewake::server {

namespace fs = std::filesystem;

static void Copy(const std::string& folder, const std::string& path) {
    constexpr size_t KEPT = 3;
    try {
        fs::remove(path + ".part");
        Store(folder + "/server.db").Change("VACUUM INTO ?", {path + ".part"}); // a damaged one doesn't even open
        fs::rename(path + ".part", path);
        std::vector<fs::path> copies;
        for (auto& file : fs::directory_iterator(folder))
            if (file.path().filename().string().starts_with("copy-") && file.path().extension() == ".db")
                copies.push_back(file.path());
        std::ranges::sort(copies, std::greater()); // by their dates
        for (size_t i = KEPT; i < copies.size(); ++i) fs::remove(copies[i]);
    } catch (const std::exception& error) {
        LogError(std::string("There is no copy of today's database: ") + error.what());
    }
}

void DailyCopy::Make() {
    std::string path = _folder + "/copy-" + TimeUtil::Format(DateTime::UtcNow()).substr(0, 10) + ".db";
    if (!fs::exists(path)) _worker = std::jthread([folder = _folder, path] { Copy(folder, path); });
}

}
