// Copies of the database beside it, one for each day on which the server runs. The last three are kept.
#pragma once

#include "engine/standard.h"

#include <thread>

namespace tidewake::server {

class DailyCopy {
public:
    explicit DailyCopy(std::string folder); // clears away what a server has left that was killed meanwhile
    void Make();                            // today's, unless there is one; it takes its time on a thread of its own

private:
    std::string _folder;
    std::jthread _worker; // whoever lets go of it waits for its end
};

}
