// Copies of the database in the same folder, one for each day on which the server ran. The last three are kept.
#pragma once

#include "engine/standard.h"

#include <atomic>
#include <thread>

namespace tidewake::server {

class DailyBackup {
public:
    // Deletes unfinished copies, left by a server that was killed. Throws a StoreError if there are copies but no
    // database.
    explicit DailyBackup(std::string folder);
    // Makes today's copy on a thread of its own, unless the copy exists or another one is still being made.
    void Make();
    // Stops an unfinished copy, so that the server can end. After its next start, the server makes a new copy.
    void End() { _end.request_stop(); }

private:
    std::string _folder;
    std::stop_source _end;
    std::atomic<bool> _isBusy = false; // true while a copy is being made
    std::jthread _worker;              // joined when destroyed or replaced
};

}
