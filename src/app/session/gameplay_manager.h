// Between the server's fishing messages and what swims and floats here: passes them on, dresses the boats, and points
// the camera.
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
    Event<BoatEntity&> BoatAddedEvent;                         // anybody's
    Event<BoatEntity&, bool> BoatFollowedEvent;                // the camera began or ceased to follow it
    Event<uint16_t> SpecialFishSpawnedEvent;                   // hashed id
    Event<uint16_t, const std::string&> PowerUpActivatedEvent; // hashed id, name of the player
    Event<> OutOfBaitEvent;                                    // on the attempt to cast
};

class GameplayManager : public Component {
public:
    GameplayManager& Setup(GameContext& gameContext);
    GameplayEvents& Events() { return _events; }
    BoatEntity* PlayerBoat() const; // the own one; none before it has come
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
    LoadoutConfigs LoadoutOf(uint64_t clientID) const; // the plainest gear when it is unknown
    void ShowPlayerBoat();

    GameContext* _gameContext = nullptr;
    GameplayEvents _events;
    Weak<BoatEntity> _playerBoat, _boatFollowed;
};

}
