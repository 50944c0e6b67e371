#include "fishing/hook/hook_entity.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/entities/entity_messages.h"
#include "app/session/game_context.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/boat/splashable.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/fishing_line_controller.h"
#include "fishing/sea_layers.h"
#include "gamedata/bait_database.h"

namespace tidewake {

SceneObject& CreateHookPicture(SceneObject& parent, const BaitConfig& baitConfig) {
    SceneObject& object = parent.NewChild("Hook");
    object.NewChild("Sprite").Add<SpriteRenderer>().Setup(Resources::GetPicture(baitConfig.GetPrefabPath()));
    object.NewChild("Target").SetPosition(BaitConfig::BitePoint);
    return object;
}

HookEntity::HookEntity() = default;
HookEntity::~HookEntity() = default;

HookEntity& HookEntity::Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                               uint64_t ownerId, const BaitConfig& baitConfig) {
    SceneObject& object = CreateHookPicture(factory, baitConfig);
    object.SetPosition(position);
    auto& hook = object.Add<HookEntity>();
    hook.Entity::Setup(gameContext, id, ownerId);
    hook._baitConfig = &baitConfig;
    hook._target = object.Find("Target");
    for (SceneObject* end : {&object, hook._target}) end->SetLayer(SeaLayer::Hook);
    hook.Start(hook.FindBoatCR());
    return hook;
}

BoatEntity* HookEntity::Boat() const { return _boat.Live(); }
RigidBody* HookEntity::Swivel() const { return _swivel.Live(); }

Task HookEntity::FindBoatCR() {
    while (!FindBoat()) co_await Seconds(0.1f);
}

bool HookEntity::FindBoat() {
    BoatEntity* found = nullptr;
    for (Entity* entity : _gameContext->EntityManager().FindEntitiesByClientID(OwnerId()))
        if (auto* boat = dynamic_cast<BoatEntity*>(entity); boat && boat->Fisher() && boat->Fisher()->RodTip())
            found = boat;
    if (!found) return false;
    _boat = found;
    _anchor = found->Fisher()->RodTip();
    // Start at the rod's tip, unless this is another player's hook that is already in the water.
    if (IsMaster() || !IsInWater()) Object().SetWorldPosition(_anchor->WorldPosition());
    _zOffset = Position().Z - 0.2f;
    if (IsMaster()) {
        // Draw this player's hook larger than the others, and as bright at night as by day, so that the player can
        // follow it.
        auto& picture = *Object().Find("Sprite")->Get<SpriteRenderer>();
        picture.Object().SetScale(1.4f);
        picture.IsLit = false;
        // The hook has a collider at each end. With a collider only at its point, it would tip over and sink into the
        // floor.
        for (SceneObject* end : {&Object(), _target}) end->Add<CircleCollider>().Radius = 0.1f;
        _lineController = std::make_unique<FishingLineController>(*_gameContext, *this);
    }
    Object().Add<Splashable>().Setup(*this);
    Send(EMHookReady(*this, *found));
    return true;
}

void HookEntity::Cast(Vec2 direction, float power) {
    _locked = false;
    if (!_body) SetupPhysics();
    _body->Velocity = direction * power;
    if (Swivel()) Swivel()->Velocity = direction * power;
    _airDashCount = 0;
    _hasBeenInWater = false;
    _isCasted = true;
}

void HookEntity::SetupPhysics() {
    constexpr float MASS = 0.5f;
    _body = &Object().Add<RigidBody>();
    _body->Mass = MASS;
    _body->Continuous = true;
    _body->CenterOfMass = _target->Position().XY() / 2;

    SceneObject& object = (Boat() ? Boat()->Object() : *Object().Parent()).NewChild("Swivel");
    object.SetWorldPosition(Object().WorldPosition());
    auto& swivel = object.Add<RigidBody>();
    swivel.Mass = MASS;
    object.Add<HingeJoint>().Connect(_body);
    _swivel = swivel;
    UpdateBodyPhysics();
}

void HookEntity::UpdateBodyPhysics() {
    if (!_body || !Swivel()) return;
    RigidBody& swivel = *Swivel();
    if (_locked) {
        _body->Velocity = swivel.Velocity = {};
        _body->GravityScale = swivel.GravityScale = 0;
        return;
    }
    bool wet = IsInWater();
    swivel.Drag = wet ? 4 : 1;
    swivel.GravityScale = wet ? 0.45f : 0.9f;
    _body->Drag = wet ? 4 : 0.5f;
    _body->GravityScale = wet ? 0.5f : 1;
    _body->AngularDrag = wet ? 80 : 40;
}

void HookEntity::OnFixedUpdate() {
    if (!_gameContext) return;
    if (IsMaster()) TickLine();
    UpdateBodyPhysics();
    if (!IsInWater()) return;
    _airDashCount = 0;
    _hasBeenInWater = true;
}

// Keeps the hook at the rod's tip until it is cast.
void HookEntity::OnLateUpdate() {
    if (!_gameContext || !_locked || !_anchor.Live() || IsSlave()) return;
    Object().SetWorldPosition(_anchor->WorldPosition());
    Vec3 position = Position();
    Object().SetPosition({position.X, position.Y, _zOffset});
}

void HookEntity::OnDestroy() {
    if (_swivel.Live()) _swivel->Object().Destroy();
}

void HookEntity::TickLine() {
    if (!_lineController) return;
    _lineController->Tick();
    if (_lineController->Broken()) return BreakLine();
    if (_isLineStrain == _lineController->LineStrain() || !Boat()) return;
    _isLineStrain = _lineController->LineStrain();
    Send(EMLineStrain(*this, *Boat(), _isLineStrain));
}

void HookEntity::BreakLine() {
    if (!_lineController || !Boat()) return;
    LineBreakReason reason = _lineController->BrokeReason();
    _lineController.reset(); // the line can't break twice
    Weak<FishEntity> fish = dynamic_cast<FishEntity*>(HookedEntity());
    Send(EMLineBreak(*this, *Boat(), fish.Live(), reason));
    if (fish.Live()) Send(EMFishFree(*this, *fish));
}

void HookEntity::Dash(Vec2 direction, float power) {
    if (!CanDash()) return;
    if (!IsInWater()) ++_airDashCount; // a hook can dash once in the air, and any number of times in water
    if (_body) _body->Velocity = direction * power;
    if (Swivel()) Swivel()->Velocity = direction * power;
}

void HookEntity::OnEntityMessage(const EntityMessage& message) {
    auto* dash = message.As<EMHookDashed>();
    if (dash && dash->Hook == this) return Dash(dash->Direction, dash->Power);
    // The server has removed or replaced the hook while the line was out. Report a broken line, so that the camera and
    // the HUD stop following the hook.
    if (message.As<EMDespawn>() && Boat() && Boat()->IsLineOut()) BreakLine();
    Entity::OnEntityMessage(message);
}

Vec2 HookEntity::GetPosition() const {
    return _body ? _body->Pose().Position : _gameContext->Object().ToLocal(Object().WorldPosition()).XY();
}
Vec2 HookEntity::GetNextPosition() const {
    return Swivel() ? GetPosition() + Swivel()->Velocity * Scene().Time().FixedStep : GetPosition();
}
Vec2 HookEntity::Velocity() const { return _body ? _body->Velocity : Vec2(); }

float HookEntity::GetTotalMass() const {
    if (!_body) return 1;
    auto* fish = dynamic_cast<FishEntity*>(HookedEntity());
    return _body->Mass + (Swivel() ? Swivel()->Mass : 0) + (fish ? fish->Body().Mass : 0);
}

void HookEntity::ApplyForce(Vec2 force) {
    if (Swivel()) Swivel()->AddForce(force);
}

HookDecorator& HookDecorator::Create(GameContext& gameContext, uint32_t id, Entity& parent,
                                     const BaitConfig& baitConfig) {
    SceneObject& object = CreateHookPicture(parent.Object(), baitConfig);
    object.Find("Sprite")->SetPosition(-object.Find("Target")->Position()); // puts the hook's point at the origin
    auto& decorator = object.Add<HookDecorator>();
    decorator.Setup(gameContext, id, parent);
    return decorator;
}

}
