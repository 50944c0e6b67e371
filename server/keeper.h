// Brings to the disk what the store has written, on a thread of its own. Whoever is told of a change hears of it when
// it is there; nobody else waits for a disk.
#pragma once

#include "engine/net/server_loop.h"
#include "server/store.h"

namespace tidewake::server {

class Keeper {
public:
    Keeper(ServerLoop& loop, Store& store, const std::string& path); // throws a StoreError

    // Runs the action when this change of the store's, and so each one before it, is kept: at once, if it is. What a
    // disk refuses to keep ends the program.
    void WhenKept(uint64_t change, std::function<void()> action);

private:
    void Sync();

    ServerLoop& _loop;
    Store& _store;
    std::shared_ptr<sqlite3> _disk; // a connection for that thread
    std::multimap<uint64_t, std::function<void()>> _waiting;
    uint64_t _kept = 0, _movedAt = 0;
};

}
