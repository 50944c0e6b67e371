// The simulated players of one room: who of them is there, and who answers.
#pragma once

#include "server/game/simulated_player.h"

namespace tidewake::server {

class Company {
public:
    using ByRoom = std::map<std::string, Company>;

    Company(Room& room, const ServerData& data, int size, const std::string& guest, // for whom the room opens
            const ByRoom& all);
    void Act();      // ten times a second
    void MakeRoom(); // for people; whoever leaves comes back after a while

private:
    void Come();
    bool IsWelcome(); // another one, now
    void Answer();

    Room& _room;
    const ServerData& _data;
    size_t _size;
    const ByRoom& _all; // this one, too, once it is there
    std::vector<std::unique_ptr<SimulatedPlayer>> _players;
    double _nextAt = 0;               // when another one may come
    uint64_t _answered = 0;           // whose greeting
    double _landedAt = 0;             // the last catch of who is alone
    std::pair<uint32_t, int> _learnt; // lessons and level, at that catch
};

}
