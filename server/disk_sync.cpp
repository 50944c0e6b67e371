#include "server/disk_sync.h"

#include "engine/log.h"

#include <sqlite3.h>

namespace tidewake::server {

static bool SyncLog(sqlite3* disk) {
    sqlite3_file* log = nullptr; // the write-ahead log; a database in memory has none
    sqlite3_file_control(disk, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    return !log || !log->pMethods || !log->pMethods->xSync(log, SQLITE_SYNC_NORMAL | SQLITE_SYNC_DATAONLY);
}

// Moves the log into the database itself, so that the log can start over. Returns false if the disk fails, but not if
// it is only full, because it may have space again later.
static bool MoveLog(sqlite3* disk, int how = SQLITE_CHECKPOINT_PASSIVE) {
    return sqlite3_wal_checkpoint_v2(disk, "main", how, nullptr, nullptr) != SQLITE_IOERR;
}

// True if the file has been moved or deleted: whatever is written from now on would be lost.
static bool IsGone(sqlite3* disk) {
    int hasMoved = 0;
    sqlite3_file_control(disk, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved;
}

// If the disk has lost data, the operating system reports this only once, and programs may still read the lost data for
// a while. So the server ends at once. It sends nothing more to players and doesn't even close the database, because
// SQLite would then move the log into it. The next start finds out which data is intact.
[[noreturn]] static void End(const char* why) {
    LogError(std::string(why) + " The server stops now, so that it does not confirm changes that may be lost.");
    std::_Exit(2);
}

static constexpr const char* FORGETS = "The disk failed to store data.";

DiskSync::DiskSync(ServerLoop& loop, Store& store, const std::string& path) : _loop(loop), _store(store) {
    sqlite3* disk = nullptr;
    int error = sqlite3_open_v2(path.c_str(), &disk, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    _disk = {disk, sqlite3_close};
    // The first query opens the write-ahead log, which SyncLog needs. MoveLog syncs the changes that a crashed server
    // may have left in the log.
    if (error || sqlite3_exec(disk, "SELECT 1 FROM sqlite_schema", nullptr, nullptr, nullptr) ||
        !MoveLog(disk, SQLITE_CHECKPOINT_TRUNCATE))
        throw StoreError("Cannot open the database " + path + " again");
}

void DiskSync::WhenSynced(uint64_t change, std::function<void()> action) {
    if (change <= _kept) return action();
    if (_waiting.empty()) _loop.After(0, [this] { Sync(); }); // one sync for all changes that arrive at the same time
    _waiting.emplace(change, std::move(action));
}

void DiskSync::Sync() {
    uint64_t now = _store.Changes();
    auto sync = [disk = _disk] {
        if (IsGone(disk.get())) End("The database has been moved or deleted.");
        if (!SyncLog(disk.get())) End(FORGETS);
    };
    _loop.RunInBackground(sync, [now, this] {
        _kept = now;
        _store.ForgetChanges(now);
        auto end = _waiting.upper_bound(now);
        std::vector<std::function<void()>> ready;
        for (auto one = _waiting.begin(); one != end; ++one) ready.push_back(std::move(one->second));
        _waiting.erase(_waiting.begin(), end);
        if (!_waiting.empty()) Sync();
        for (auto& action : ready) action();
    });

    // Move the log into the database only rarely, because all players have to wait for the disk once when the log
    // starts over.
    constexpr uint64_t MANY = 3500; // number of changes between two moves, about 16 MB of log
    if (now < _movedAt + MANY) return;
    _movedAt = now;
    auto move = [disk = _disk] {
        if (!MoveLog(disk.get())) End(FORGETS);
    };
    _loop.RunInBackground(move, [] {});
}

}
