// The fish of one room: they appear, wander, notice hooks, come near and bite.
#pragma once

#include "engine/random.h"
#include "engine/vector.h"
#include "server/game/server_data.h"

namespace tidewake::server {

struct Client;
struct Entity;
class Room;

struct Fish {
    const FishConfig* Species = nullptr;
    float Scale = 1; // without bonuses from anybody's gear
    int HitPoints = 0, MaxHitPoints = 0;
    double LeavesAt = 0;
    float KeepsAway = 0; // ignores hooks nearer than this to their rod, in world units along the sea
    float MostBites = 1; // ignores hooks of players who need more bites than this to exhaust it
    float Snout = 0;     // world units from its middle to its mouth
    Vec2 Position, Velocity, Goal;
    Vec2 Ahead;                // where it looks
    float Pace = 0;            // while it wanders, in world units per second
    uint64_t Host = 0;         // the client it was called for, whose hook it takes from any distance
    std::string HostUid;       // the host may rejoin with another client id
    uint64_t Angler = 0;       // the client whose hook it is after
    float AtHook = 0;          // seconds within reach of that hook
    float Carried = 0;         // world units that fishing lines have dragged it along the sea, in total
    float Origin = 0;          // its X without that, as of its latest bite
    uint64_t LastAngler = 0;   // the client it last escaped from, whose next hook it takes
    uint32_t TornHook = 0;     // the decorator that shows a hook in its mouth
    uint16_t TornHookType = 0; // hashed id of the bait
};

class FishSchool {
public:
    static constexpr float TICK = 0.1f; // seconds

    FishSchool(Room& room, const ServerData& data);
    void Tick();
    // Adds a fish of at least this rarity. One with a host appears just outside the host's view, swims to the host's
    // hook and takes it. It is one that the host's rod can hold, even if that means a lower rarity.
    void Appear(Rarity least, const Client* host = nullptr);
    void ScareOff(Rarity below); // also makes rarer fish more likely for a while

private:
    const Client* FindHostOfSpecialFish();
    void MaybeCall(const Client& client);
    const ServerRules::Bait& RuleOf(uint16_t bait) const;
    float OutOfSight(const Client* near);
    float Anywhere();
    const FishConfig* ChooseSpecies(bool special, Rarity least, const Client* host);
    float BitesOf(const Client& client, int hitPoints) const; // needed before the client's rod can hold the fish
    void Wander(Fish& fish);
    void LookForHook(Fish& fish);
    bool IsBeginner(const Client& client) const; // in the tutorial, before the first bite
    bool WouldTake(const Fish& fish, const Client& client) const;
    bool HasGuests(const Client& client) const; // fish called for this client are near, and may bite first
    void Approach(Entity& entity, Fish& fish);
    bool IsWatched(float x) const;

    Room& _room;
    const ServerData& _data;
    std::vector<const FishConfig*> _species;
    std::vector<int> _weights; // by rarity, from common
    Random _random;
    double _nextAt = 0;
    Rarity _scared = Rarity::None; // fish below this rarity
    double _scaredUntil = 0;
    uint16_t _sequence = 0;
};

}
