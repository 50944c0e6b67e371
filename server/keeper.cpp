#include "server/keeper.h"

#include "engine/log.h"

#include <sqlite3.h>

namespace tidewake::server {

static bool SyncLog(sqlite3* disk) {
    sqlite3_file* log = nullptr; // to which all changes are written first; a database in memory has none
    sqlite3_file_control(disk, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    return !log || !log->pMethods || !log->pMethods->xSync(log, SQLITE_SYNC_NORMAL | SQLITE_SYNC_DATAONLY);
}

// Into the database itself, so that the log can begin anew. False when the disk fails; one that is full may have room
// later.
static bool MoveLog(sqlite3* disk, int how = SQLITE_CHECKPOINT_PASSIVE) {
    return sqlite3_wal_checkpoint_v2(disk, "main", how, nullptr, nullptr) != SQLITE_IOERR;
}

// Somebody has moved or deleted the file: whatever is written now, nobody would find it again.
static bool IsGone(sqlite3* disk) {
    int hasMoved = 0;
    sqlite3_file_control(disk, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved;
}

// The system tells only once that it has lost something, and may show it as written for a while. So nobody is told of
// anything any more, and nothing leaves the log, not even by closing it: the next server finds out what is whole.
[[noreturn]] static void End(const char* why) {
    LogError(std::string(why) + " The server ends, before anybody is told what may be lost.");
    std::_Exit(2);
}

static constexpr const char* FORGETS = "The disk does not keep what is written.";

Keeper::Keeper(ServerLoop& loop, Store& store, const std::string& path) : _loop(loop), _store(store) {
    sqlite3* disk = nullptr;
    int error = sqlite3_open_v2(path.c_str(), &disk, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    _disk = {disk, sqlite3_close};
    if (error || sqlite3_exec(disk, "SELECT 1 FROM sqlite_schema", nullptr, nullptr, nullptr) || // opens the log
        !MoveLog(disk, SQLITE_CHECKPOINT_TRUNCATE)) // what a server has left that ended suddenly may not be on the disk
        throw StoreError("Cannot open the database " + path + " again");
}

void Keeper::WhenKept(uint64_t change, std::function<void()> action) {
    if (change <= _kept) return action();
    if (_waiting.empty()) _loop.After(0, [this] { Sync(); }); // with all who speak at the same time
    _waiting.emplace(change, std::move(action));
}

void Keeper::Sync() {
    uint64_t now = _store.Changes();
    auto sync = [disk = _disk] {
        if (IsGone(disk.get())) End("The database has been moved or deleted.");
        if (!SyncLog(disk.get())) End(FORGETS);
    };
    _loop.Aside(sync, [now, this] {
        _kept = now;
        _store.ForgetChanges(now);
        auto end = _waiting.upper_bound(now);
        std::vector<std::function<void()>> ready;
        for (auto one = _waiting.begin(); one != end; ++one) ready.push_back(std::move(one->second));
        _waiting.erase(_waiting.begin(), end);
        if (!_waiting.empty()) Sync();
        for (auto& action : ready) action();
    });

    // Rarely, for everybody waits for the disk once when the log begins anew.
    constexpr uint64_t MANY = 3500; // changes, in some 16 MB of log
    if (now < _movedAt + MANY) return;
    _movedAt = now;
    auto move = [disk = _disk] {
        if (!MoveLog(disk.get())) End(FORGETS);
    };
    _loop.Aside(move, [] {});
}

}
