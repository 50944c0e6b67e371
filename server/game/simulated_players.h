// The simulated players of one room: when they come and go, and which of them returns a greeting.
#pragma once

#include "server/game/simulated_player.h"

namespace tidewake::server {

class SimulatedPlayers {
public:
    using ByRoom = std::map<std::string, SimulatedPlayers>;

    SimulatedPlayers(Room& room, const ServerData& data, int size, const std::string& guest, // the first real player
                     const ByRoom& all);
    void Act();       // called ten times a second
    void RemoveOne(); // removes one simulated player, so that a real one can join

private:
    void Come();
    bool IsWelcome(); // true if another simulated player may come now
    void ReturnGreeting();

    Room& _room;
    const ServerData& _data;
    size_t _size;
    const ByRoom& _all; // simulated players of all rooms; those of this room are missing until the constructor ends
    std::vector<std::unique_ptr<SimulatedPlayer>> _players;
    double _nextAt = 0;    // when the next simulated player may come
    uint64_t _greeted = 0; // the client whose greeting was returned last
    // Used only while the room has one real player: the time of this player's latest catch, and the player's completed
    // lessons and level at that time
    double _landedAt = 0;
    std::pair<uint32_t, int> _learnt;
};

}
