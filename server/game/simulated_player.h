// Company for whoever plays alone. It speaks to the room in the same messages as everybody else.
#pragma once

#include "server/game/room.h"
#include "server/store.h"

namespace tidewake::server {

class SimulatedPlayer {
public:
    SimulatedPlayer(Room& room, Store& store, const GameDatabases& tables, int number);
    void Act(); // ten times a second

private:
    void Say(ByteWriter& frame);

    Room& _room;
    uint64_t _clientId;
    Random _random;
    float _x, _goal; // of the boat
    double _restsUntil = 0;
    uint16_t _sequence = 0;
};

}
