#include "fishing/fish/fish_entity.h"

#include "app/session/entities/decorator.h"
#include "app/session/entities/entity_fader.h"
#include "app/session/entities/z_allocator.h"
#include "app/session/game_context.h"
#include "common/drawing_facts.h"
#include "engine/motion/tween.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/random.h"
#include "engine/render/renderer.h"
#include "fishing/boat/splashable.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_glow.h"
#include "fishing/fish/fish_rim.h"
#include "fishing/fish/fish_states.h"
#include "fishing/fish/fish_trait.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/sea_layers.h"
#include "fishing/world/world.h"
#include "gamedata/fish_util.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "tutorial/tutorial_gates.h"

namespace tidewake {

FishEntity::FishEntity() : _sm(*this) {}

FishEntity* FishEntity::Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                               uint64_t ownerId, uint16_t fishHashedId, ZAllocator& zAllocator, float scaleFactor,
                               int hp) {
    const FishConfig* config = gameContext.Databases().FishDB().GetConfigByHashedId(fishHashedId);
    if (!config) {
        LogWarning("FishEntity creation failed. Can't find fish config for fishHashedId " +
                   std::to_string(fishHashedId));
        return nullptr;
    }
    SceneObject& object = factory.NewChild(config->Id + " " + std::to_string(id));
    object.SetPosition(position);
    object.SetLayer(SeaLayer::Fish);
    auto& fish = object.Add<FishEntity>();
    fish.Entity::Setup(gameContext, id, ownerId);
    fish._fishConfig = config;
    fish._trait = &FishTrait::Of(*config);
    fish._naturalScaleFactor = scaleFactor;
    fish._hp = hp;
    fish._lastPosition = position;
    fish.Setup(zAllocator);
    return &fish;
}

void FishEntity::Setup(ZAllocator& zAllocator) {
    _zAllocator = &zAllocator;
    _zOffset = zAllocator.GetFreeZ(false);
    auto child = [](SceneObject& parent, const char* name) -> SceneObject& {
        SceneObject& made = parent.NewChild(name);
        made.SetLayer(SeaLayer::Fish);
        return made;
    };
    _pivot = &child(Object(), "Pivot");
    _pivot->SetPosition({0, 0, float(_zOffset)});
    _spritePivot = &child(*_pivot, "Sprite");
    std::string folder = _fishConfig->GetPrefabPath();
    folder.resize(folder.size() - std::string_view("Prefab").size());
    _animator = &_spritePivot->Add<FishAnimator>().Setup(folder, _fishConfig->Id.c_str());
    if (_fishConfig->SpecialFish())
        child(*_spritePivot, "Glow").Add<FishGlow>().Setup(_fishConfig->Id.c_str(), _fishConfig->Element);
    child(*_spritePivot, "Moonlight").Add<FishMoonlight>().Setup();
    _rim = &child(*_spritePivot, "Rim").Add<FishRim>().Setup();
    _fader = &_spritePivot->Add<EntityFader>();
    _mouthPivot = &child(*_pivot, "MouthPivot");
    _mouthPivot->SetPosition(_animator->Mouth());

    _body = &Object().Add<RigidBody>();
    _body->Mass = 1; // the same for all species: the force of the line is tuned to it
    _body->Drag = 1.5f;
    _body->AngularDrag = 0.25f;
    _body->Inertia = 0.35f;
    _body->FreezeRotation = true;
    _body->Simulated = false;
    // The collider is a box with a circle at each end.
    JsonNode facts = DrawingFacts::Of("fish", _fishConfig->Id.c_str()), box = facts ? facts.Member("collider") : facts;
    Vec2 offset = DrawingFacts::Point(box ? box.Member("offset") : box);
    Vec2 size = DrawingFacts::Point(box ? box.Member("size") : box, _animator->Size() * 0.7f);
    auto& middle = Object().Add<BoxCollider>();
    middle.Center = offset;
    middle.Size = size;
    for (float side : {-0.5f, 0.5f}) {
        auto& end = Object().Add<CircleCollider>();
        end.Center = offset + Vec2{side * size.X, 0};
        end.Radius = size.Y / 2;
    }
    SetupScale(false);
    _sm.ChangeGlobalState(FishStates::GlobalDefault);
    _sm.ChangeState(FishStates::Puppet);
    Object().Add<Splashable>().Setup(*this);
}

HookEntity* FishEntity::BitHook() const { return _bitHook.Live(); }

void FishEntity::OnDestroy() {
    if (_zAllocator) _zAllocator->ReturnZ(_zOffset);
}

float FishEntity::FishLength() const { return _fishConfig->GetLengthMeters(ScaleFactor()); }
float FishEntity::DrawnLength() const {
    Vec2 size = _animator->Size();
    return std::max(size.X, size.Y) * FishUtil::DrawnScale(ScaleFactor());
}
Vec2 FishEntity::DrawnMiddle() const { // see PlacePicture
    return Object().ToWorld(Vec2{0, _lastSign < 0 ? 2 * _animator->Mouth().Y : 0}).XY();
}
Vec2 FishEntity::SizeTurnedBy(float degrees) const {
    Vec2 size = _animator->Size() * FishUtil::DrawnScale(ScaleFactor());
    float cos = std::abs(std::cos(degrees * DEGREES)), sin = std::abs(std::sin(degrees * DEGREES));
    return {cos * size.X + sin * size.Y, sin * size.X + cos * size.Y};
}
float FishEntity::DrawnHeight() const { return SizeTurnedBy(Object().WorldRotation()).Y; }
float FishEntity::PullStrength() const {
    constexpr float SMALL = 2.2f, LARGE = 5; // drawn lengths in world units
    float size = std::clamp((DrawnLength() - SMALL) / (LARGE - SMALL), 0.f, 1.f);
    float rarity = float(int(_fishConfig->Rarity) - int(Rarity::Common)) / 4;
    return std::min(1.f, 0.4f * size + 0.45f * rarity + 0.35f * (ScaleFactor() - 1));
}
float FishEntity::BiteJerk() const {
    constexpr float LENGTH = 0.45f; // seconds
    return BitHook() ? std::max(0.f, 1 - float(Scene().Time().Game - _bittenAt) / LENGTH) : 0;
}
Rating FishEntity::Rating() const { return FishUtil::ComputeRatingFromFactor(ScaleFactor()); }
CaughtFish FishEntity::Caught() const { return {_fishConfig->HashedId(), ScaleFactor(), _scaleFactorBonus}; }
int FishEntity::MaxHP() const {
    return FishUtil::FullHitPoints(*_fishConfig, _naturalScaleFactor, _gameContext->GameParameters().GameStageConfig);
}
bool FishEntity::IsVisible() const { return _fadedIn && _animator->IsVisible(); }
float FishEntity::GetMaxSpeed() const { return _fishConfig->MaxSpeed * (BitHook() ? 1.5f : 1); }
float FishEntity::GetMaxForce() const { return BitHook() ? (ScaleFactor() * 3 + 40) * 3 : 40; }

void FishEntity::ForceToScaleFactor(float scale) {
    float room = 2 - _naturalScaleFactor;
    _scaleFactorBonus = room > 0 ? std::clamp((scale - _naturalScaleFactor) / room, 0.f, 1.f) : 0;
}

// Leaves the depth unscaled. Otherwise, the size of a fish would change which fish it covers.
void FishEntity::SetupScale(bool animated) {
    float scale = FishUtil::DrawnScale(ScaleFactor());
    auto set = [this](float size) { Object().SetScale(Vec3{size, size, 1}); };
    Tweens::Kill(Object());
    if (!animated) return set(scale);
    float small = FishUtil::DrawnScale(1), large = scale * (_scaleFactorBonus + 1.25f);
    set(small);
    Tweens::Sequence(Object())
        .Append(Tweens::Between(Object(), 0.25f, small, large, set).Ease(Ease::OutElastic))
        .Append(Tweens::Between(Object(), 0.25f, large, scale, set).Ease(Ease::OutElastic));
}

void FishEntity::AttachToHook(HookEntity& hook, float scaleBonus) {
    if (hook.HookedEntity() == this) return;
    if (!hook.IsAvailable()) return LogWarning("Told to attach to hook but hook is not available");
    _bitHook = hook;
    _scaleFactorBonus = scaleBonus;
    SetupScale(scaleBonus > 0);
    hook.SetHookedEntity(this);
    if (!hook.Body()) return;
    _bittenAt = Scene().Time().Game;
    JumpToHook(hook);
    if (_hinge.Live()) _hinge->Destroy();
    auto& hinge = Object().Add<HingeJoint>();
    hinge.Anchor = _animator->Mouth();
    hinge.ConnectedAnchor = hook.Target().Position().XY();
    hinge.Connect(hook.Body());
    _hinge = hinge;
}

// Moves the fish to the hook, which may have moved on since the server saw the fish bite. The fish's picture follows
// smoothly.
void FishEntity::JumpToHook(const HookEntity& hook) {
    constexpr float FOLLOWS = 0.2f; // seconds until the picture has caught up
    Vec3 before = Object().WorldPosition();
    Object().SetWorldPosition(before + (hook.Target().WorldPosition() - Object().ToWorld(_animator->Mouth())).XY());
    KeepInSea(); // may move the fish once more, so the distance is measured afterwards
    Vec2 way = (Object().WorldPosition() - before).XY();
    Tweens::Between(*_pivot, FOLLOWS, -way, Vec2(), [this](Vec2 behind) {
        Vec3 at = Object().ToLocal(Object().WorldPosition() + behind);
        _pivot->SetPosition({at.X, at.Y, _pivot->Position().Z});
    });
}

// Draws this fish in front of all others, with a rim, and as bright as by day. If standsOut is false, draws it like the
// others again.
void FishEntity::StandOut(bool standsOut) {
    Vec3 at = _pivot->Position();
    _pivot->SetPosition({at.X, at.Y, float(standsOut ? _zAllocator->GetFreeZ(true) : _zOffset)});
    _rim->SetVisible(standsOut);
    _spritePivot->ForEachBelow<Renderer>([standsOut](Renderer& part) { part.IsLit = !standsOut; });
}

void FishEntity::DetachFromHook(HookEntity* hook, bool catched) {
    if (_hinge.Live()) _hinge->Destroy(); // even if the wrong hook was given
    if (!hook) return LogError("Unable to detach fish from hook: Invalid hook");
    if (BitHook() && hook != BitHook())
        return LogError(FormatText("Unable to detach fish from hook: fish is attached to {0} but we are trying to "
                                   "detach it from {1}",
                                   {BitHook()->Id(), hook->Id()}));
    _bitHook = nullptr;
    if (!catched) {
        _standsOutUntil = Scene().Time().Game + ESCAPE;
        _scaleFactorBonus = 0;
        SetupScale(false);
    }
    hook->SetHookedEntity(nullptr);
}

void FishEntity::HandleHookEscape() {
    if (BitHook()) BitHook()->BreakLine();
}

void FishEntity::FadeIn() {
    if (_fadedIn || !_gameContext->TutorialGates().AllowFishRevealing()) return;
    _fader->FadeIn();
    _fadedIn = true;
}

void FishEntity::FadeOut() {
    _fader->FadeOut();
    _fadedIn = false;
}

void FishEntity::OnEntityMessage(const EntityMessage& message) {
    if (auto* hooked = message.As<EMFishHooked>(); hooked && hooked->StunDuration > 0)
        _stunEnd = Scene().Time().Game + hooked->StunDuration;
    if (!_sm.HandleMessage(message)) Entity::OnEntityMessage(message);
}

void FishEntity::AttachDecorator(Decorator& decorator) {
    if (!dynamic_cast<HookDecorator*>(&decorator)) return Entity::AttachDecorator(decorator);
    SceneObject& object = decorator.Object();
    object.SetParent(*_mouthPivot);
    object.SetPosition({Random::Global().Float(-0.1f, 0.1f), Random::Global().Float(-0.1f, 0.1f)});
    object.SetRotation(Random::Global().Float(45.f, 135.f));
    object.SetParent(_animator->MeshPivot(), true);
    Vec3 position = object.Position();
    object.SetPosition({position.X, position.Y, 1}); // behind the body
    _fader->Apply();
}

Vec2 FishEntity::GetAt() const {
    float turn = Object().Rotation() * DEGREES;
    return {-std::cos(turn), -std::sin(turn)};
}

void FishEntity::OnFixedUpdate() {
    _sm.Tick();
    UpdateFacing();
    Thrash();
    bool standsOut = BitHook() || Scene().Time().Game < _standsOutUntil;
    if (_rim->IsVisible() != standsOut) StandOut(standsOut);
}

// Keeps the fish above the floor and between the walls. Otherwise, the line could not pull the fish back through them.
// Also pushes a large fish away from the ends of the sea, because the camera doesn't show what lies beyond them.
void FishEntity::KeepInSea() {
    constexpr float DISTANCE = 0.8f; // least distance from the floor and the walls, in world units
    constexpr float PUSH = 8;        // world units a second
    constexpr float SHALLOW = 2;     // above this depth, the push gets weaker, so that the rod can reach the fish
    float wall = _gameContext->GameParameters().Width / 2, end = wall - DISTANCE;
    Vec3 position = Position();
    float x = std::max(-end, std::min(position.X, end));
    float aside = (DrawnMiddle() - Object().WorldPosition().XY()).X;
    float shown = wall - SizeTurnedBy(Object().WorldRotation()).X / 2 * std::clamp(-position.Y / SHALLOW, 0.f, 1.f);
    float push = std::max(-shown - aside, std::min(x, shown - aside)) - x, most = PUSH * Scene().Time().FixedStep;
    x += std::clamp(push, -most, most);
    float y = std::max(position.Y, _gameContext->World().GetGroundY(x) + DISTANCE);
    if (x != position.X) _body->Velocity.X = 0;
    if (y != position.Y) _body->Velocity.Y = std::max(0.f, _body->Velocity.Y);
    if (x != position.X || y != position.Y) Object().SetPosition({x, y, position.Z});
}

// The drawings face left. A fish that faces right would be upside down, so its picture is mirrored. While a fish hangs
// almost straight down from the line, its picture stays as it is. Otherwise, it would flip with every sway.
void FishEntity::UpdateFacing() {
    constexpr float SWAY = 0.2f;
    float at = GetAt().X, sign = at > 1e-5f ? -1 : 1;
    if (sign == _lastSign || (_lastSign != 0 && std::abs(at) < SWAY)) return;
    _lastSign = sign;
    PlacePicture();
}

// Scales and mirrors the fish's picture around its mouth, which stays on the line.
void FishEntity::PlacePicture() {
    Vec2 scale{1 + _stretch.X, (1 + _stretch.Y) * _lastSign};
    _spritePivot->SetScale(Vec3{scale.X, scale.Y, 1});
    Vec2 mouth = _animator->Mouth(), drawn{mouth.X * scale.X, mouth.Y * scale.Y};
    float turn = _spritePivot->Rotation() * DEGREES, sin = std::sin(turn), cos = std::cos(turn);
    Vec2 turned{cos * drawn.X - sin * drawn.Y, sin * drawn.X + cos * drawn.Y};
    _spritePivot->SetPosition({mouth.X - turned.X, mouth.Y - turned.Y, _spritePivot->Position().Z});
}

// Moves the picture of a fish that pulls: swings it from side to side and stretches it, around its mouth, which stays
// on the line.
void FishEntity::Thrash() {
    constexpr float LIGHT = 12, STRONG = 30; // degrees, for the weakest and the strongest fish
    constexpr float FADE = 0.12f;            // seconds
    float jerk = BiteJerk();
    bool thrashes = IsFighting || jerk > 0;
    if (!thrashes && _thrash <= 0) return;
    float swing = Lerp(LIGHT, STRONG, std::max(PullStrength(), jerk)) * _trait->Swing;
    float change = Scene().Time().FixedStep / FADE;
    _thrash = std::clamp(_thrash + (thrashes && IsInWater() ? change : -change), 0.f, 1.f);
    auto phase = float(2 * PI * std::fmod(Scene().Time().Game / _trait->Period, 1));
    _spritePivot->SetRotation(_thrash * swing * std::sin(phase));
    _stretch = (_trait->Swell + _trait->Beat * std::sin(2 * phase)) * _thrash;
    if (_trait->Roll > 0) {
        constexpr float THINNEST = 0.35f; // share of its height that the fish keeps while it is on edge
        auto roll = float(std::cos(2 * PI * std::fmod(Scene().Time().Game / _trait->Roll, 1)));
        _stretch.Y += _thrash * (std::copysign(std::max(THINNEST, std::abs(roll)), roll) - 1);
    }
    _animator->FinBoost = Lerp(1, _trait->Fins, _thrash);
    PlacePicture();
}

// Hangs the fish by its mouth, clear of the fisher, whom it faces. Draws the fish a little larger than in the sea, and
// tiny fish at a size at which they can be seen well.
void FishEntity::PoseForPhoto(bool facesRight, float widest) {
    constexpr float LARGER = 1.35f, LEAST = 1.5f; // factor, world units
    // Giant fish hang less steeply, because their belly would cover the boat's bow.
    constexpr float TILT = 50, GIANTS_TILT = 25; // degrees
    constexpr float LARGE = 1.5f, GIANT = 3;     // world units
    float tilt = Lerp(TILT, GIANTS_TILT, std::clamp((DrawnLength() - LARGE) / (GIANT - LARGE), 0.f, 1.f));
    _stretch = {};
    _spritePivot->SetRotation(0);
    PlacePicture();
    Vec2 mouth = _animator->Mouth();
    Vec3 at = Object().ToWorld(mouth);
    float scale = std::min(std::max(LARGER, LEAST / DrawnLength()), widest / SizeTurnedBy(tilt).X);
    _pivot->SetScale(Vec3{scale, scale * _lastSign * (facesRight ? -1.f : 1.f), 1});
    _pivot->SetRotation((facesRight ? 180 + tilt : -tilt) - Object().WorldRotation());
    Vec2 way = (at - _pivot->ToWorld(mouth)).XY();
    _pivot->SetWorldPosition(_pivot->WorldPosition() + way);
}

void FishEntity::EndPhotoPose() {
    _pivot->SetScale(1);
    _pivot->SetRotation(0);
    _pivot->SetPosition({0, 0, _pivot->Position().Z});
}

void FishEntity::Simulate() {
    float step = Scene().Time().FixedStep;
    _animator->SetSpeed(Lerp(1, 2, std::min(1.f, (IsInWater() ? _steering.Length() : 0) / GetMaxForce())));
    _steering = Steering.Calculate();
    if (IsInWater()) _body->AddForce(_steering);

    // Turn the fish to where it swims, but never steeper than 45 degrees.
    Vec2 v = _body->Velocity;
    Vec2 heading{std::abs(v.X) < std::abs(v.Y) ? std::copysign(std::abs(v.Y), v.X) : v.X, v.Y};
    if (heading.Length() > 0.01f && !Passive) {
        float turn = std::remainder((-heading).Angle() - Object().Rotation(), 360.f);
        Object().SetRotation(Object().Rotation() + turn * std::min(1.f, step * 4));
    }
    KeepInSea();
    // Update the last position here, too. Otherwise, once the fish is free, UpdateSwimSpeed would treat the whole
    // distance covered on the hook as a single step.
    _lastPosition = Position().XY();
    _body->FreezeRotation = !Passive && IsInWater();
    _body->Drag = IsInWater() ? 3 : 0;
}

void FishEntity::UpdateSwimSpeed() {
    float step = Scene().Time().FixedStep, share = std::min(1.f, step * 5);
    float speed = (Position().XY() - _lastPosition).Length() / step;
    _lastPosition = Position().XY();
    _lastAcceleration = Lerp(_lastAcceleration, speed - _lastSpeed, share);
    _lastSpeed = Lerp(_lastSpeed, speed, share);
    _animator->SetSpeed(_lastAcceleration > 0 ? _lastAcceleration + 1 : _lastSpeed / 2.5f);
}

}
