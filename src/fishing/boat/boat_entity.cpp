#include "fishing/boat/boat_entity.h"

#include "app/session/client_context.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/entities/z_allocator.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "common/drawing_facts.h"
#include "common/metronome.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "fishing/boat/boat_input_controller.h"
#include "fishing/boat/boat_lean.h"
#include "fishing/boat/boat_states.h"
#include "fishing/boat/lantern.h"
#include "fishing/boat/splashable.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/fishing_line_controller.h"
#include "fishing/hook/fishing_line_renderer.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/water_renderer.h"
#include "gamedata/game_databases.h"
#include "hud/in_game_indicator.h"
#include "protocol/fishing_messages.h"

namespace tidewake {

static constexpr float EDGE_MARGIN = 1.75f; // world units that a boat must stay away from the ends of the water

BoatHull BoatHull::Create(SceneObject& parent, const GearConfig& boat) {
    // The pictures of "Boats/Game/BoatRaftPrefab" are in the folder "Boats/Game/BoatRaft".
    std::string path = boat.GetPrefabPath();
    path.resize(path.size() - std::string_view("Prefab").size());
    JsonNode facts = DrawingFacts::Of("boats", path.substr(path.rfind('/') + 1).c_str());
    SceneObject& pivot = parent.NewChild("Pivot");
    if (const Picture* back = Resources::FindPicture(path + "/back"))
        pivot.NewChild("Back").Add<SpriteRenderer>().Setup(back);
    SceneObject& anchor = pivot.NewChild("FisherAnchor");
    anchor.SetPosition(DrawingFacts::Point(facts ? facts.Member("seat") : facts));
    SceneObject& lamp = pivot.NewChild("Lamp");
    lamp.SetPosition(DrawingFacts::Point(facts ? facts.Member("pail") : facts));
    auto& front = pivot.NewChild("Sprite").Add<SpriteRenderer>().Setup(Resources::GetPicture(path + "/front"));
    return {&pivot, &anchor, &lamp, &front};
}

BoatEntity::BoatEntity() : _sm(*this) {}

BoatEntity& BoatEntity::Create(GameContext& gameContext, SceneObject& factory, Vec2 position, uint32_t id,
                               uint64_t ownerId, const GearConfig& boatConfig, WaterRenderer& water,
                               ZAllocator& zAllocator) {
    SceneObject& object = factory.NewChild("Boat " + std::to_string(id));
    object.SetPosition(position);
    BoatHull hull = BoatHull::Create(object, boatConfig);

    auto& boat = object.Add<BoatEntity>();
    boat.Entity::Setup(gameContext, id, ownerId);
    boat._pivot = hull.Pivot;
    boat._fisherAnchor = hull.FisherAnchor;
    boat._hull = hull.Front;
    boat.Setup(water, zAllocator);
    hull.Lamp->Add<Lantern>().Setup(gameContext.GameCamera().Camera(), *hull.FisherAnchor);
    return boat;
}

void BoatEntity::Setup(WaterRenderer& water, ZAllocator& zAllocator) {
    _sm.ChangeGlobalState(BoatStates::GlobalDefault);
    _sm.ChangeState(BoatStates::Init);
    _water = &water;
    _zAllocator = &zAllocator;
    _zOffset = zAllocator.GetFreeZ(IsMaster());
    _lastX = Position().X;
    _halfWidth = BoundsBelow(Object()).Size().X / 2;
    Object().Add<BoatWave>().Setup(water);
    if (!IsMaster()) return; // other players' lines have no tension
    Object().Add<BoatInputController>().Setup(*_gameContext, *this);
    Object().Add<BoatLean>().Setup(*this, *_pivot);
}

void BoatEntity::OnDestroy() {
    if (_zAllocator) _zAllocator->ReturnZ(_zOffset);
}

HookEntity* BoatEntity::Hook() const { return _hook.Live(); }

FishEntity* BoatEntity::HookedFish() const {
    return HoldsFish() ? dynamic_cast<FishEntity*>(Hook()->HookedEntity()) : nullptr;
}

float BoatEntity::GetRelativeZOffset() const { return _pivot->Position().Z - SeaOrder::Boats; }

void BoatEntity::AddFisher(const LoadoutConfigs& loadout) {
    _fisher = &FisherController::Create(this, *_fisherAnchor, loadout);
    _fisher->SetRod(loadout[GoodsType::Rod]);
    _fisher->SetReel(loadout[GoodsType::Reel]);
    // This player's boat is as bright at night as by day, so that the player finds it at once.
    if (IsMaster()) Object().ForEachBelow<Renderer>([](Renderer& part) { part.IsLit = false; });
}

void BoatEntity::RegisterForVisualReady(const Tracked& owner,
                                        std::function<void(BoatEntity&, GoodsType, SpriteRenderer&)> callback) {
    _visualReadyEvent.Join(const_cast<Tracked&>(owner), callback);
    callback(*this, GoodsType::Boat, *_hull);
}

void BoatEntity::TriggerVisualReadyEvent(GoodsType gearType, SpriteRenderer& sprite) {
    _visualReadyEvent.Raise(*this, gearType, sprite);
}

void BoatEntity::OnFixedUpdate() {
    _sm.Tick();
    TickBow();
    TickWater();
    TickRod();
    if (!_fishingLineRenderer.Live()) return;
    // While the hook is out of the water, the line can't break, so show no tension.
    const FishEntity* fish = HookedFish();
    const FishingLineController* line = fish && Hook()->Position().Y < 0 ? Hook()->LineController() : nullptr;
    _fishingLineRenderer->SetTension(line ? line->TensionValue01() : 0, line ? fish->PullStrength() : 0);
    _fishingLineRenderer->SetJerk(fish ? fish->BiteJerk() : 0);
}

// Each movement input lasts for the fixed steps of one frame. Without a new one, the boat slows down.
void BoatEntity::TickMove() {
    float step = Scene().Time().FixedStep;
    _currentSpeed = Lerp(_currentSpeed, _lastMoveDirection * MOST_SPEED, step * 6);
    if (!Scene().Time().FixedStepsLeft) _lastMoveDirection = 0;
    _currentSpeed = std::clamp(_currentSpeed, -MOST_SPEED, MOST_SPEED);
    if (!_water) return;
    float left = _water->LeftEdgeX() + _halfWidth + EDGE_MARGIN,
          right = _water->RightEdgeX() - _halfWidth - EDGE_MARGIN;
    Vec3 position = Position();
    float wanted = position.X + _currentSpeed * step, x = std::max(left, std::min(wanted, right));
    if (x != wanted) _currentSpeed = 0;
    Object().SetPosition({x, position.Y, position.Z});
}

// Turns the bow to where the boat sails. While the line is out, the boat faces the side to which it was cast, until a
// hooked fish swims to the other side.
void BoatEntity::TickBow() {
    float x = Position().X, way = (x - std::exchange(_lastX, x)) / Scene().Time().FixedStep;
    // Other players' boats always face their hook. A smooth value ignores how far the rod swings back before a cast.
    bool facesHook = Hook() && (IsSlave() || HookedFish());
    if (Hook()) _toHook = Lerp(_toHook, Hook()->Position().X - x, 0.15f);
    if (facesHook) way = _toHook;
    constexpr float LEAST = 1; // world units a second or, to the hook, world units
    if ((facesHook || !IsLineOut()) && std::abs(way) > LEAST) FaceTowards(way);
    // The width goes from 1 to -1 without becoming 0, because a transform with a scale of 0 can't be inverted.
    constexpr float TURN = 0.4f; // per fixed step
    float width = _pivot->Scale().X;
    _pivot->SetScale({width + std::clamp(_facing - width, -TURN, TURN), 1, 1});
}

void BoatEntity::TickWater() {
    if (!_water) return;
    constexpr float DRAUGHT = 0.3f;
    float x = Position().X, left = _water->GetHeight(x - _halfWidth), right = _water->GetHeight(x + _halfWidth);
    float speed = _currentSpeed / MOST_SPEED, lift = std::abs(speed) * 0.2f; // a moving boat rises and lifts its bow
    left += lift - 0.5f * speed;
    right += lift + 0.5f * speed;
    _pivot->SetPosition({0, (left + right) / 2 - DRAUGHT, float(_zOffset)});
    float slope = Vec2{2 * _halfWidth, right - left}.Angle();
    float turn = std::remainder(slope - _pivot->Rotation(), 360.f);
    _pivot->SetRotation(_pivot->Rotation() + turn * std::min(1.f, Scene().Time().FixedStep * 10));
}

// The rod is jerked down by a bite. It bends while this player's fish pulls, and springs back while the fish rests. A
// strong fish bends it further, and makes it tremble.
void BoatEntity::TickRod() {
    constexpr float RESTING = 0.25f, LIGHT = 0.6f, BITE = 0.9f; // shares of the largest bend
    constexpr float TREMOR = 0.2f, TREMORS = 7;                 // change of the pull, and how often per second
    if (!_fisher) return;
    const FishEntity* fish = HookedFish();
    if (!fish || !fish->IsInWater()) return _fisher->PullRod(0);
    float strength = fish->PullStrength(), pull = Lerp(LIGHT, 1, strength);
    float tremor = TREMOR * strength * float(std::sin(2 * PI * std::fmod(TREMORS * Scene().Time().Game, 1)));
    _fisher->PullRod(std::max(fish->IsFighting ? pull + tremor : RESTING * pull, BITE * fish->BiteJerk()));
}

void BoatEntity::OnEntityMessage(const EntityMessage& message) {
    bool handled = _sm.HandleMessage(message);
    if (auto* ready = message.As<EMHookReady>()) {
        SetHook(*ready->Hook);
        if (_fishingLineRenderer.Live()) _fishingLineRenderer->Lock();
        handled = true;
    } else if (auto* drag = message.As<EMDragEngaged>()) {
        _reelDragEngaged = drag->IsEngaged;
        if (!_reelDragEngaged) SetDistanceJointLength(_lineLength);
        handled = true;
    } else if (auto* reeling = message.As<EMBoatReeling>()) {
        _isReeling = reeling->IsReeling;
        handled = true;
    } else if (auto* lineBreak = message.As<EMLineBreak>(); lineBreak && lineBreak->Boat == this) {
        return HandleLineBreak(*lineBreak->Hook);
    }
    if (!handled) Entity::OnEntityMessage(message);
}

void BoatEntity::SetHook(HookEntity& hook) {
    if (HookEntity* old = Hook(); old && old != &hook) _gameContext->EntityManager().EntityDespawn(old->Id());
    _hook = hook;
    if (hook.Bait().HashedId() == _chosenBait) _awaitsHookUntil = 0;
    if (IsSlave()) SetupFishingLineRenderer();
    HookReadyEvent.Raise(hook);
}

void BoatEntity::SetupFishingLineRenderer() {
    // A new cast replaces a broken line that is still visible.
    if (_fishingLineRenderer.Live() && _fishingLineRenderer->HasSnapped()) CleanupLineRenderer();
    if (!_fishingLineRenderer.Live()) {
        const GearConfig* line = _gameContext->Databases().GearDB().GetDefaultConfig(GoodsType::Line);
        _fishingLineRenderer =
            NewChild<FishingLineRenderer>(*this).Setup(*_fisher->BentTip(), line ? line->GetPrefabPath() : "");
    }
    _fishingLineRenderer->SetHook(_hook->Object());
    _fishingLineRenderer->Object().Get<LineRenderer>()->IsLit = !IsMaster();
}

void BoatEntity::CleanupLineRenderer() {
    if (_fishingLineRenderer.Live()) _fishingLineRenderer->Object().Destroy();
}

void BoatEntity::SetFisherAnimationState(FisherAnimationState state) {
    constexpr float BEHIND = 0.2f; // seconds to wait, because other players' boats are shown late, too
    if (IsMaster()) {
        if (_fisher) _fisher->SetAnimationState(state);
        _gameContext->ClientContext().SendSyncFisherAnimation(Id(), state);
    } else {
        After(RealSeconds(BEHIND), [this, state] {
            if (_fisher) _fisher->SetAnimationState(state);
        });
    }
}

void BoatEntity::ShowLineCastIndicator(int multiplier) {
    if (multiplier <= 1 || !_fisher || !_fisher->RodTip()) return;
    // Don't show the numbers of boats that are out of sight: indicators always move onto the screen.
    if (IsSlave() && !_gameContext->GameCamera().IsInCameraLimits(GetRodTipPosition())) return;
    NewChild<InGameIndicator>(*this).Setup(_gameContext->GameCamera(), _fisher->RodTip()->WorldPosition(),
                                           "x" + std::to_string(multiplier));
}

void BoatEntity::OnFishCollected(FishEntity& fish, const NetworkMessageFishCollected& message) {
    CleanupLineRenderer();
    // The screen shows the catch now, so drop a cast that waits for the next hook, see CastLater.
    _waitingCast.Stop();
    Send(EMFishCollected(*this, fish,
                         {.Fish = fish.Caught(),
                          .FishValue = message.SaleValue,
                          .SellPlus = message.SellPlus,
                          .Multiplier = message.Multiplier,
                          .FishScoreIncrease = message.FishScoreIncrease,
                          .XP = message.XPIncrease}));
}

}
