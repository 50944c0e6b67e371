// The whole local server: backend and rooms on one thread.
#pragma once

#include "server/daily_copy.h"
#include "server/folder_lock.h"
#include "server/game/game_server.h"

namespace tidewake::server {

struct Options {
    std::string Address = "127.0.0.1";
    std::string PublicAddress; // that clients are sent to, or "wss://HOST/"; without it, the one they have called
    int HttpPort = 8080, SocketPort = 8090;
    std::string Folder; // for the database and outgoing mails
    int Players = 3;    // simulated ones in each room
    bool Tutorials = true;
};

class LocalServer {
public:
    // Throws a StoreError when the database cannot be used, or another server uses it.
    LocalServer(const Options& options, const GameDatabases& tables, const ServerRules& rules);
    bool Listen(); // false, with the reason in the log, when a port is taken
    void Run() { _loop.Run(); }
    bool RunReady() { return _loop.RunReady(); } // in place of Run, where somebody else decides when
    void Stop() { _loop.Stop(); }                // from any thread, and from a signal's handler

private:
    void KeepHouse();
    void KeepDate();
    void ForgetGuests(int64_t seen);
    ServerAnswer Answer(const std::string& uid, const std::function<ServerAnswer()>& give);

    Options _options;
    FolderLock _lock;
    DailyCopy _copy;
    Store _store;
    ServerLoop _loop;
    Keeper _keeper;
    GameServer _game;
    Backend _backend;
    Router _router{_store};
};

}
