// Syncs the store's changes to disk, on a thread of its own. Only replies that depend on a change wait for the disk.
#pragma once

#include "engine/net/server_loop.h"
#include "server/store.h"

namespace tidewake::server {

class DiskSync {
public:
    DiskSync(ServerLoop& loop, Store& store, const std::string& path); // throws a StoreError

    // Runs the action once this change (see Store::Changes) and all before it are on disk: at once if they already are.
    // Ends the program if the disk fails.
    void WhenSynced(uint64_t change, std::function<void()> action);

private:
    void Sync();

    ServerLoop& _loop;
    Store& _store;
    std::shared_ptr<sqlite3> _disk; // a second database connection, for the background thread
    std::multimap<uint64_t, std::function<void()>> _waiting;
    uint64_t _kept = 0, _movedAt = 0;
};

}
