// Creates entities from the server's spawn messages.
#pragma once

#include "app/session/entities/z_allocator.h"
#include "engine/component.h"
#include "fishing/world/sea_order.h"
#include "protocol/entity_messages.h"
#include "protocol/fishing_messages.h"

namespace tidewake {

class Entity;
class GameContext;

enum class EntitySquareType : int32_t { SquareRed, SquareBlue, SquareYellow };

class EntityFactory : public Component {
public:
    EntityFactory& Setup(GameContext& context);
    Entity* CreateEntity(const NetworkMessageEntitySpawn& message); // null if it can't be created
    Entity* CreateFish(const NetworkMessageFishSpawn& message);

private:
    Entity* CreateBoat(const NetworkMessageEntitySpawn& message);
    Entity* CreateSquare(const NetworkMessageEntitySpawn& message);

    GameContext* _gameContext = nullptr;
    ZAllocator _boatsZAllocator{int(SeaOrder::Boats)}, _fishZAllocator{int(SeaOrder::Fish)};
};

}
