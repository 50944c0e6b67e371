// Copies of the database beside it, each made when a day began on which the server ran. The last three are kept.
#pragma once

#include "engine/standard.h"

#include <thread>

namespace tidewake::server {

class DailyCopy {
public:
    // Clears away what a server has left that was killed meanwhile. Throws a StoreError when only the copies are left.
    explicit DailyCopy(std::string folder);
    void Make(); // today's, unless there is one; it takes its time on a thread of its own

private:
    std::string _folder;
    std::jthread _worker; // whoever lets go of it waits for its end
};

}
