// The simulated players of one room: when they come and go, and which of them returns a greeting.
#pragma once

#include "server/game/simulated_player.h"

namespace tidewake::server {

class Company {
public:
    using ByRoom = std::map<std::string, Company>;

    Company(Room& room, const ServerData& data, int size, const std::string& guest, // for whom the room opens
            const ByRoom& all);
    void Act();      // ten times a second
    void MakeRoom(); // for a real player; the simulated one comes back after a while

private:
    void Come();
    bool IsWelcome(); // whether another one may come now
    void Answer();

    Room& _room;
    const ServerData& _data;
    size_t _size;
    const ByRoom& _all; // includes this one, once it is constructed
    std::vector<std::unique_ptr<SimulatedPlayer>> _players;
    double _nextAt = 0;               // when another one may come
    uint64_t _answered = 0;           // the client whose greeting was returned last
    double _landedAt = 0;             // the last catch of the only real player
    std::pair<uint32_t, int> _learnt; // lessons and level, at that catch
};

}
