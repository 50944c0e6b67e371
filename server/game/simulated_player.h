// A simulated player, as company for real ones: rows around, casts, and lands most fish that bite. It sends the room
// the same messages as a real client.
#pragma once

#include "server/game/room.h"

namespace tidewake::server {

class SimulatedPlayer {
public:
    SimulatedPlayer(Room& room, const ServerData& data, int number);
    void Act(); // called ten times a second
    void Leave() { _room.Leave(_clientId); }
    void GreetBack(); // returns a greeting after a few seconds
    float X() const { return _x; }

    const int Number; // unique among the simulated players of its stage

private:
    enum class Doing { Rest, Sink, Reel };

    void Do(Doing next, float seconds);
    float ChoosePlace(); // returns the X of the boat near which it will fish: a real player's, or its own
    float InSightOrOut(float place, float left, float right) const;
    bool Row(); // moves the boat by one step; true once it has arrived
    void Reel(Client& self);
    void Sync(const Client& self);
    template<class Create> void Say(Create create);
    void Animate(const Client& self, FisherAnimationState state);
    void Speak(const Client& self);
    void Show(const Client& self, uint16_t emote);

    Room& _room;
    const ServerData& _data;
    uint64_t _clientId;
    Random _random;
    Doing _doing = Doing::Rest;
    double _until = 0, _speaksAt = 0;
    size_t _line;         // index of its next chat message
    bool _greets = false; // its next message is a greeting
    float _pause = 10;    // seconds from one catch to the next cast, on average
    float _x, _goal;      // X of the boat, and of the place it is rowing to
    float _side = 1;      // 1 if the boat faces right, -1 if it faces left
    Vec2 _hook;           // position relative to the rod's tip
    uint16_t _sequence = 0;
};

}
