#include "app/session/entities/entity_factory.h"

#include "app/session/entities/entity.h"
#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "common/enum_util.h"
#include "common/text_format.h"
#include "economy/goods/player_bait_manager.h"
#include "engine/log.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/world.h"
#include "gamedata/game_databases.h"

namespace tidewake {

EntityFactory& EntityFactory::Setup(GameContext& context) {
    _gameContext = &context;
    Object().SetPosition({});
    return *this;
}

Entity* EntityFactory::CreateEntity(const NetworkMessageEntitySpawn& message) {
    switch (message.Kind) {
    case EntityKind::Boat: return CreateBoat(message);
    case EntityKind::Hook:
        return &HookEntity::Create(*_gameContext, Object(), message.Position, message.EntityId, message.OwnerId,
                                   _gameContext->Player().BaitManager().GetConfigByHashedId(message.Type));
    case EntityKind::Square: return CreateSquare(message);
    case EntityKind::None:
    case EntityKind::Fish: break; // fish have a spawn message of their own
    }
    LogError(FormatText("Unhandled entity kind: {0}", {EnumUtil::Name(message.Kind)}));
    return nullptr;
}

Entity* EntityFactory::CreateBoat(const NetworkMessageEntitySpawn& message) {
    const GearDatabase& gearDB = _gameContext->Databases().GearDB();
    const GearConfig* gear = gearDB.GetConfigByHashedId(message.Type);
    if (!gear) gear = gearDB.GetDefaultConfig(GoodsType::Boat);
    if (!gear) return nullptr;
    return &BoatEntity::Create(*_gameContext, Object(), message.Position, message.EntityId, message.OwnerId, *gear,
                               _gameContext->World().Water(), _boatsZAllocator);
}

Entity* EntityFactory::CreateFish(const NetworkMessageFishSpawn& message) {
    return FishEntity::Create(*_gameContext, Object(), message.Position, message.EntityId, message.OwnerId,
                              message.Type, _fishZAllocator, message.ScaleFactor, message.HP);
}

Entity* EntityFactory::CreateSquare(const NetworkMessageEntitySpawn& message) {
    std::string path = "Entity/" + std::string(EnumUtil::Name(EntitySquareType(message.Type)));
    const Picture* picture = Resources::FindPicture(path);
    if (!picture) return nullptr;
    SceneObject& square = Object().NewChild(path);
    square.SetPosition(message.Position);
    square.Add<SpriteRenderer>().Setup(picture);
    return &square.Add<Entity>().Setup(*_gameContext, message.EntityId, message.OwnerId);
}

}
