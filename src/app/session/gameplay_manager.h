// Passes the server's messages about fishing on to boats, hooks and fish, adds the fishers to the boats, and chooses
// what the camera follows.
#pragma once

#include "engine/component.h"
#include "engine/event.h"
#include "gamedata/gear_database.h"

namespace tidewake {

class BoatEntity;
class Entity;
class EntityMessage;
class GameContext;
struct NetworkMessageFishCollected;
struct NetworkMessageFishHooked;
struct NetworkMessageFishStatusUpdate;
struct NetworkMessageLineCast;
struct NetworkMessagePowerUpActivated;
struct NetworkMessageSpecialFishAppeared;
struct NetworkMessageSyncFisherAnimation;

struct GameplayEvents {
    Event<BoatEntity&> BoatAddedEvent;                         // for every player's boat
    Event<BoatEntity&, bool> BoatFollowedEvent;                // true if the camera now follows the boat, false if not
    Event<uint16_t> SpecialFishSpawnedEvent;                   // the hashed id of the fish's species
    Event<uint16_t, const std::string&> PowerUpActivatedEvent; // the power-up's hashed id, the player's name
    Event<> OutOfBaitEvent;                                    // the player has tried to cast without bait
};

class GameplayManager : public Component {
public:
    GameplayManager& Setup(GameContext& gameContext);
    GameplayEvents& Events() { return _events; }
    BoatEntity* PlayerBoat() const; // this player's boat; null until the server has created it
    void FollowBoat(BoatEntity* boat);
    void PutOnBait(uint16_t bait); // hashed id

    void OnFishHooked(const NetworkMessageFishHooked& m);
    void OnFishCollected(const NetworkMessageFishCollected& m);
    void OnFishStatusUpdate(const NetworkMessageFishStatusUpdate& message);
    void OnLineCast(const NetworkMessageLineCast& message);
    void OnSyncFisherAnimation(const NetworkMessageSyncFisherAnimation& message);
    void OnPowerUpActivated(const NetworkMessagePowerUpActivated& m);
    void OnSpecialFishAppeared(const NetworkMessageSpecialFishAppeared& message);

private:
    void OnEntitySpawned(Entity& entity);
    void OnEntityDespawned(Entity& entity);
    void OnEntityMessage(const EntityMessage& message);
    Task SetupBoatCR(Weak<BoatEntity> boat);
    LoadoutConfigs LoadoutOf(uint64_t clientID) const; // default gear if the client's loadout is unknown
    void ShowPlayerBoat();

    GameContext* _gameContext = nullptr;
    GameplayEvents _events;
    Weak<BoatEntity> _playerBoat, _boatFollowed;
};

}
