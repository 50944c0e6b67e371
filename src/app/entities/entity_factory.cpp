#include "app/entities/entity_factory.h"

#include "app/entities/entity.h"
#include "app/session/game_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "engine/log.h"
#include "engine/resources.h"

namespace tidewake {

EntityFactory& EntityFactory::Setup(GameContext& context) {
    _gameContext = &context;
    Object().SetPosition({});
    return *this;
}

Entity* EntityFactory::CreateEntity(const NetworkMessageEntitySpawn& message) {
    switch (message.Kind) {
    case EntityKind::Boat:
    case EntityKind::Hook:
    case EntityKind::Square: return CreateSquare(message);
    default: LogError(FormatText("Unhandled entity kind: {0}", {EnumUtil::Name(message.Kind)})); return nullptr;
    }
}

Entity* EntityFactory::CreateFish(const NetworkMessageFishSpawn& message) { return nullptr; }

Entity* EntityFactory::CreateSquare(const NetworkMessageEntitySpawn& message) {
    std::string path = "Entity/" + std::string(EnumUtil::Name(EntitySquareType(message.Type))) + "Prefab";
    SceneObject* square = Resources::Instantiate(path, Object());
    if (!square) return nullptr;
    square->SetPosition(message.Position);
    return &square->Add<Entity>().Setup(*_gameContext, message.EntityId, message.OwnerId);
}

}
