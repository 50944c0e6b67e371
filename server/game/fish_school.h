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
    float Scale = 1; // as it grew, without anybody's gear
    int HitPoints = 0, MaxHitPoints = 0;
    double LeavesAt = 0;
    float KeepsAway = 0; // world units along the sea from the rod that cast the hook
    float MostBites = 1; // that it may need; stronger ones ignore a hook
    float Snout = 0;     // world units from its middle to its mouth
    Vec2 Position, Velocity, Goal;
    Vec2 Ahead;                // where it looks
    float Pace = 0;            // of its wandering, world units a second
    uint64_t Host = 0;         // for whom it has come: it takes that one's hook, from wherever it is
    std::string HostUid;       // he may come in again, such as with other gear
    uint64_t Angler = 0;       // whose hook it is after
    float AtHook = 0;          // seconds within reach of it
    float Carried = 0;         // along the sea, by all lines that it has been on
    float Origin = 0;          // where along the sea it would be without them, since its latest bite
    uint64_t LastAngler = 0;   // from whom it tore itself loose; it takes that one's next hook
    uint32_t TornHook = 0;     // the decorator in its mouth
    uint16_t TornHookType = 0; // hashed id of the bait
};

class FishSchool {
public:
    static constexpr float TICK = 0.1f; // seconds

    FishSchool(Room& room, const ServerData& data);
    void Tick();
    // One more, of at least this rarity. A host's appears beside his view, comes to him and takes his hook; it is one
    // that his rod can hold, and the best of those when it holds none of that rarity.
    void Appear(Rarity least, const Client* host = nullptr);
    void ScareOff(Rarity below); // and for a minute, half of those that come are not below it

private:
    const Client* FindHostOfSpecialFish();
    void MaybeCall(const Client& client);
    const ServerRules::Bait& RuleOf(uint16_t bait) const;
    float OutOfSight(const Client* near);
    float Anywhere();
    const FishConfig* ChooseSpecies(bool special, Rarity least, const Client* host);
    float BitesOf(const Client& client, int hitPoints) const; // that such a fish bears; his rod holds it after one
    void Wander(Fish& fish);
    void LookForHook(Fish& fish);
    bool IsBeginner(const Client& client) const; // nothing has bitten yet
    bool WouldTake(const Fish& fish, const Client& client) const;
    bool HasGuests(const Client& client) const; // that have come for him: the first bite is theirs
    void Approach(Entity& entity, Fish& fish);
    bool IsWatched(float x) const;

    Room& _room;
    const ServerData& _data;
    std::vector<const FishConfig*> _species;
    std::vector<int> _weights; // by rarity, from common
    Random _random;
    double _nextAt = 0;
    Rarity _scared = Rarity::None; // what is below it
    double _scaredUntil = 0;
    uint16_t _sequence = 0;
};

}
