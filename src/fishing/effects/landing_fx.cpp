#include "fishing/effects/landing_fx.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "engine/render/renderer.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_animator.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fish/fish_glow.h"
#include "fishing/fish/fish_rim.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"

namespace tidewake {

namespace {

// Shares of the leap's time: the fish rises until TOP, hangs in the air until FALLS, and then drops into the boat.
constexpr float TOP = 0.42f, FALLS = 0.7f;

// This player's fish leaps in front of everything else, the fish of others right in front of their boats.
float LandingDepth(const BoatEntity& boat) {
    return boat.IsMaster() ? SeaOrder::Fish : SeaOrder::Boats + boat.GetRelativeZOffset() - 0.5f;
}

// The picture of a caught fish, as a child of the boat.
class LeapingFish : public Component {
public:
    LeapingFish& Setup(const FishEntity& fish, const BoatEntity& boat, float highest);
    Vec2 Top() const { return _top; }

protected:
    void OnUpdate() override;

private:
    void Place();

    Vec2 _from, _top, _to; // relative to the boat
    float _turnFrom = 0, _turnTo = 0;
    float _mirrored = 1;
    float _scaleFrom = 1, _scaleTop = 1;
    float _z = 0;
    double _start = 0; // game time
};

LeapingFish& LeapingFish::Setup(const FishEntity& fish, const BoatEntity& boat, float highest) {
    constexpr float HEIGHT = 3.2f; // of the leap, in world units; long fish leap higher
    // Fish come closer to the viewer, and look larger: small ones at least LEAST world units long, the largest by the
    // factor LARGER.
    constexpr float LEAST = 2.6f, LARGER = 1.15f;
    constexpr float GIANT = 3.5f;            // fish that swim at this length or more don't turn over
    constexpr float TILT = 20;               // degrees by which the fish's head is raised at the top
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    const SceneObject& drawn = fish.Animator().Object();
    std::string folder = fish.Config().GetPrefabPath();
    folder.resize(folder.size() - std::string_view("Prefab").size());
    auto& animator = Object().Add<FishAnimator>().Setup(folder, fish.Config().Id.c_str());
    animator.SetSpeed(2);
    animator.SetMouthOpened(true);
    if (fish.Config().SpecialFish())
        Object().NewChild("Glow").Add<FishGlow>().Setup(fish.Config().Id.c_str(), fish.Config().Element);
    if (boat.IsMaster()) {
        Object().NewChild("Rim").Add<FishRim>().Setup().SetVisible(true);
        Object().ForEachBelow<Renderer>([](Renderer& part) { part.IsLit = false; });
    }

    float length = fish.DrawnLength();
    _mirrored = drawn.Scale().Y < 0 ? -1.f : 1.f;
    _scaleFrom = fish.Object().WorldScale().Y * drawn.Scale().X;
    _scaleTop = _scaleFrom * std::max(LARGER, std::min(LEAST / length, 2.5f));
    _turnFrom = fish.Object().WorldRotation();
    // The drawings face left. Mirrored ones are turned by 180 degrees, and face right.
    float atTop = _mirrored < 0 ? 180 + TILT : -TILT;
    _turnTo = _turnFrom + std::remainder(atTop - _turnFrom, 360.f);
    if (length / drawn.Scale().X < GIANT) _turnTo += _mirrored * 360;
    _from = boat.Object().ToLocal(drawn.WorldPosition()).XY();
    _to = boat.Object().ToLocal(boat.FisherAnchor().WorldPosition()).XY() + Vec2{0, 0.8f};
    _top = {Lerp(_from.X, _to.X, 0.4f), std::min(_from.Y + HEIGHT + 0.25f * length, highest - 0.25f * length)};
    _z = LandingDepth(boat) - boat.Object().WorldPosition().Z;
    _start = Scene().Time().Game;
    Place();
    return *this;
}

void LeapingFish::OnUpdate() {
    if (Scene().Time().Game >= _start + BoatEntity::LANDING) return Object().Destroy();
    Place();
}

void LeapingFish::Place() {
    constexpr float SINKS = 0.25f; // world units, while the fish hangs in the air
    constexpr float LAST = 0.3f;   // scale at which the fish vanishes in the boat
    float share = float(Scene().Time().Game - _start) / BoatEntity::LANDING;
    float rise = std::clamp(share / TOP, 0.f, 1.f), hang = std::clamp((share - TOP) / (FALLS - TOP), 0.f, 1.f),
          fall = std::clamp((share - FALLS) / (1 - FALLS), 0.f, 1.f);
    float slowing = 1 - (1 - rise) * (1 - rise);
    Vec2 top = _top - Vec2{0, SINKS * hang * hang};
    Vec2 at{Lerp(Lerp(_from.X, top.X, rise), _to.X, fall), Lerp(Lerp(_from.Y, top.Y, slowing), _to.Y, fall * fall)};
    Object().SetPosition({at.X, at.Y, _z});
    Object().SetRotation(Lerp(_turnFrom, _turnTo, slowing) - _mirrored * 30 * fall);
    float scale = Lerp(Lerp(_scaleFrom, _scaleTop, rise), LAST * _scaleTop, fall * fall);
    Object().SetScale(Vec3{scale, scale * _mirrored, 1});
}

}

LandingFX& LandingFX::Setup(const SpecialFXBank& bank, const GameCameraController& camera, EntityEvents& entityEvents) {
    _bank = &bank;
    _camera = &camera;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    _player = &NewChild<ParticlePlayer>(*this).Setup(1);
    entityEvents.EntityMessageEvent.Join(*this, &LandingFX::OnEntityMessage);
    return *this;
}

// This player's fish leaps as soon as it reaches the boat, before the server has confirmed the catch.
void LandingFX::OnEntityMessage(const EntityMessage& message) {
    if (auto* landed = message.As<EMHookCollected>()) {
        if (auto* fish = dynamic_cast<FishEntity*>(landed->Hook->HookedEntity())) Start(LeapCR(*landed->Boat, *fish));
    } else if (auto* caught = message.As<EMFishCollected>(); caught && !caught->Boat->IsMaster()) {
        Start(LeapCR(*caught->Boat, *caught->Fish));
    }
}

Task LandingFX::LeapCR(Weak<BoatEntity> boat, Weak<FishEntity> fish) {
    constexpr float EDGE = 2.5f;   // world units between the top of the leap and the edge of the view
    constexpr float BURSTS = 0.3f; // seconds from the splash to the burst of light
    constexpr float OTHERS = 0.6f; // scale of both for other players' catches
    if (!boat->Fisher() || !fish->IsVisible()) co_return;
    auto& leap = boat->Object().NewChild("Leap").Add<LeapingFish>().Setup(*fish, *boat, _camera->MaxY() - EDGE);
    float size = std::clamp(fish->DrawnLength() / 2, 0.9f, 2.f) * (boat->IsMaster() ? 1 : OTHERS);
    size_t rarity = std::clamp(size_t(fish->Config().Rarity), size_t(1), _bank->LeapFX.size()) - 1;
    Vec2 from = leap.Object().WorldPosition().XY(), top = boat->Object().ToWorld(leap.Top()).XY();
    float behind = LandingDepth(*boat) + 0.8f; // the fish
    Vec3 fromBoat = Vec3{top.X, top.Y, behind} - boat->Object().WorldPosition();
    if (ParticlePrefab* splash = _player->PlayParticleFX(_bank->LeapSplashFX, {from.X, 0, behind}))
        splash->Object().SetScale(size * (1 + 0.1f * float(rarity)));
    co_await NextFrame(); // until then, the fish must be visible for the photo of the catch
    if (fish.Live()) fish->SetShown(false);
    co_await Seconds(BURSTS);
    ParticlePrefab* burst =
        boat.Live() ? _player->PlayParticleFX(_bank->LeapFX[rarity], {top.X, top.Y, behind}) : nullptr;
    if (burst) {
        burst->Object().SetScale(size);
        burst->Attach(boat->Object(), fromBoat); // the boat, and the fish with it, may move on
    }
    co_await Seconds(BoatEntity::LANDING - BURSTS);
    // The fish itself stays on the line until the server has counted the catch. If the server refuses the catch, it
    // takes the fish back, and the fish swims on.
    co_await Until{[&fish] { return !fish.Live() || !fish->IsMaster() || !fish->BitHook(); }};
    if (fish.Live()) fish->SetShown(true);
}

}
