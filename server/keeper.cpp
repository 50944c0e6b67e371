#include "server/keeper.h"

#include "engine/log.h"

#include <sqlite3.h>

namespace tidewake::server {

static bool SyncLog(sqlite3* disk) {
    sqlite3_file* log = nullptr; // to which all changes are written first; a database in memory has none
    sqlite3_file_control(disk, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    return !log || !log->pMethods || !log->pMethods->xSync(log, SQLITE_SYNC_NORMAL | SQLITE_SYNC_DATAONLY);
}

Keeper::Keeper(ServerLoop& loop, const Store& store, const std::string& path) : _loop(loop), _store(store) {
    sqlite3* disk = nullptr;
    int error = sqlite3_open_v2(path.c_str(), &disk, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    _disk = {disk, sqlite3_close};
    if (error || sqlite3_exec(disk, "SELECT 1 FROM sqlite_schema", nullptr, nullptr, nullptr)) // opens the log
        throw StoreError("Cannot open the database " + path + " again");
}

void Keeper::WhenKept(uint64_t change, std::function<void(bool isKept)> action) {
    if (change <= _kept) return action(true);
    if (_waiting.empty()) _loop.After(0, [this] { Sync(); }); // with all who speak at the same time
    _waiting.emplace(change, std::move(action));
}

void Keeper::Sync() {
    constexpr uint64_t MANY = 1000; // changes, after which they move on from the log into the database itself
    uint64_t now = _store.Changes();
    bool moves = now > _movedAt + MANY;
    if (moves) _movedAt = now;
    auto isKept = std::make_shared<bool>();
    auto work = [=, disk = _disk] {
        *isKept = SyncLog(disk.get());
        if (moves) sqlite3_wal_checkpoint_v2(disk.get(), "main", SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    };
    _loop.Aside(work, [=, this] {
        if (*isKept)
            _kept = now;
        else
            LogError("The disk does not keep what is written, and nobody is told of it");
        auto end = _waiting.upper_bound(now);
        std::vector<std::function<void(bool)>> ready;
        for (auto one = _waiting.begin(); one != end; ++one) ready.push_back(std::move(one->second));
        _waiting.erase(_waiting.begin(), end);
        if (!_waiting.empty()) Sync();
        for (auto& action : ready) action(*isKept);
    });
}

}
