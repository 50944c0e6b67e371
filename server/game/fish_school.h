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
    float Scale = 1; // size factor, without bonuses from players' gear
    int HitPoints = 0, MaxHitPoints = 0;
    double LeavesAt = 0;
    float KeepsAway = 0;  // ignores hooks closer than this to the player's rod, in world units along the sea
    float MostBites = 1;  // ignores hooks of players whose rods need more bites than this to exhaust it
    float Snout = 0;      // world units from its middle to its mouth
    Vec2 HalfSize;        // of its drawn body, in world units
    float LeastDepth = 0; // of its middle, in world units, so that its whole body stays under water
    Vec2 Position, Velocity, Goal;
    Vec2 Ahead;                // the direction it faces
    float Pace = 0;            // speed while it wanders, in world units per second
    uint64_t Host = 0;         // the client for whom it was called, or 0; it takes that client's hook from any distance
    std::string HostUid;       // the host may rejoin with another client id
    double HostSeenAt = 0;     // when the host was last in the room
    uint64_t Angler = 0;       // the client whose hook it is following
    float SecondsAtHook = 0;   // seconds that it has been within reach of the hook
    float Carried = 0;         // how far fishing lines have dragged it along the sea, in world units
    float Origin = 0;          // the X from which Carried is measured; set at each bite, see Room::Bite
    uint64_t LastAngler = 0;   // the client it last escaped from; it takes that client's next hook
    double FleesUntil = 0;     // it has just escaped from a hook, and darts away
    uint32_t TornHook = 0;     // id of the decorator that shows a torn-off hook in its mouth, or 0
    uint16_t TornHookType = 0; // hashed id of the bait on the torn-off hook
};

class FishSchool {
public:
    static constexpr float TICK = 0.1f; // seconds

    FishSchool(Room& room, const ServerData& data);
    void Tick();
    // Adds a fish of at least this rarity. If there is a host, the fish is called for that client: it appears just
    // outside the host's view, swims to the host's hook and takes it. Only fish that the host's rod can hold are
    // called, even if that means a lower rarity. If the rod can hold none, a fish appears without being called.
    // isTooStrong makes the called fish one hit point too strong for the rod.
    void Appear(Rarity least, const Client* host = nullptr, bool isTooStrong = false);
    // Makes a fish that has just escaped dart into the deep, to the side on which the player's boat is. Clients turn
    // the camera back to the boat, and would lose sight of the fish on the other side.
    void Flee(Fish& fish, float boat);
    void ScareOff(Rarity below); // removes fish below this rarity, and makes rarer ones more likely for a while

private:
    struct Body {
        Vec2 Position, HalfSize;
    };

    const Client* FindHostOfSpecialFish();
    void MaybeCall(const Client& client);
    const ServerRules::Bait& RuleOf(uint16_t bait) const;
    float OutOfSight(const Client* near);
    float Anywhere();
    const FishConfig* ChooseSpecies(bool special, Rarity least, const Client* host);
    // Each bite costs a fish as many hit points as this player's attack. Returns how many bites exhaust a fish that has
    // these hit points.
    float BitesOf(const Client& client, int hitPoints) const;
    std::vector<wire::SyncEntityState> ChooseStates(const std::vector<wire::SyncEntityState>& states,
                                                    const Client& client) const;
    float SpaceAround(const Fish& fish) const;
    Vec2 VelocityAside(const Fish& fish) const;
    void Wander(Fish& fish);
    void LookForHook(Fish& fish);
    bool IsBeginner(const Client& client) const;    // true in the tutorial, until the first bite
    bool HasWaitedLong(const Client& client) const; // true if the hook has been in the water for LongWaitSeconds
    bool WouldTake(const Fish& fish, const Client& client) const;
    bool HasCalledFish(const Client& client) const; // true if fish called for this client are near its hook
    void Approach(Entity& entity, Fish& fish);
    bool IsWatched(float x) const;

    Room& _room;
    const ServerData& _data;
    std::vector<const FishConfig*> _species;
    std::vector<Body> _bodies; // of all fish, as of the last tick
    std::vector<int> _weights; // how likely each rarity is, starting with common
    Random _random;
    double _nextAt = 0;
    Rarity _scared = Rarity::None; // fish below this rarity have been scared off
    double _scaredUntil = 0;
    uint16_t _sequence = 0;
};

}
