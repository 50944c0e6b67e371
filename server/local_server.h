// The whole local server: backend and rooms on one thread.
#pragma once

#include "server/daily_backup.h"
#include "server/folder_lock.h"
#include "server/game/game_server.h"

namespace tidewake::server {

struct Options {
    std::string Address = "127.0.0.1";
    // The address at which players reach this server, or "wss://HOST/" behind a proxy. If empty, the server uses the
    // address to which each client has sent its request.
    std::string PublicAddress;
    int HttpPort = 8080, SocketPort = 8090;
    std::string Folder; // for the database, outgoing mails and pictures from feedback
    int Players = 0;    // simulated players in each room
    bool Tutorials = true;
};

class LocalServer {
public:
    // Throws a StoreError if the database cannot be used, or if another server uses it.
    LocalServer(const Options& options, const GameDatabases& tables, const ServerRules& rules);
    bool Listen(); // false if a port is taken; logs the reason
    void Run() {
        _loop.Run();
        _backup.End(); // otherwise the next server could not start until a large copy is complete
    }
    bool RunReady() { return _loop.RunReady(); } // used instead of Run by callers with a loop of their own
    void Stop() { _loop.Stop(); }                // safe to call from any thread and from signal handlers

private:
    void CleanUpHourly();
    void CheckClock();
    void ForgetGuests(int64_t seen);
    ServerAnswer Answer(const std::string& uid, const std::function<ServerAnswer()>& give);

    Options _options;
    FolderLock _lock;
    DailyBackup _backup;
    Store _store;
    ServerLoop _loop;
    DiskSync _diskSync;
    GameServer _game;
    Backend _backend;
    Router _router{_store};
};

}
