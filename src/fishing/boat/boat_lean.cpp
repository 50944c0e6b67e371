#include "fishing/boat/boat_lean.h"

#include "app/session/game_camera_controller.h"
#include "engine/scene.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/hook/fishing_line_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "gamedata/fish_database.h"

namespace tidewake {

BoatLean& BoatLean::Setup(const BoatEntity& boat, SceneObject& pivot) {
    _boat = &boat;
    _pivot = &pivot;
    constexpr float MOST = 20, MOST_AT_END = 0.65f; // degrees, and world units by which the end of the hull may sink
    _mostAngle = std::min(MOST, std::atan(MOST_AT_END / boat.HalfWidth()) / DEGREES);
    // Not sooner, because the photo of a catch is taken after the frame has been drawn. The line hangs from the leaning
    // boat, and would not reach the rod of an upright one.
    Scene().PresentEvent.Join(*this, &BoatLean::StandUp);
    return *this;
}

void BoatLean::OnFixedUpdate() {
    constexpr float MOST_DEPTH = 0.16f;          // world units
    constexpr float STIFFNESS = 70, DAMPING = 7; // of the water that carries the boat
    constexpr float TUG = 0.3f, TUGS = 1.4f;     // how much the pull changes, and how often per second
    constexpr float STILL = 0.01f;               // degrees, world units, and both per second
    float step = Scene().Time().FixedStep, pull = 0, side = 0;
    FishEntity* fish = _boat->HookedFish();
    const FishingLineController* line = fish && fish->IsInWater() ? _boat->Hook()->LineController() : nullptr;
    if (line) {
        side = std::clamp((fish->Position().X - _boat->Position().X) / 2, -1.f, 1.f);
        pull = line->TensionValue01() * fish->PullStrength();
        if (fish->IsFighting) pull *= 1 + TUG * float(std::sin(2 * PI * std::fmod(TUGS * Scene().Time().Game, 1)));
        if (fish->IsFighting && _pulls.Live() != fish) {
            _pulls = *fish;
            if (fish->Config().Rarity >= Rarity::Epic) Jolt(side);
        }
    }
    auto swing = [step](float& at, float& speed, float wanted) {
        speed += ((wanted - at) * STIFFNESS - speed * DAMPING) * step;
        at += speed * step;
        if (wanted == 0 && std::abs(at) < STILL && std::abs(speed) < STILL) at = speed = 0;
    };
    swing(_angle, _turning, -side * pull * _mostAngle);
    swing(_depth, _sinking, pull * MOST_DEPTH);
}

// The first pull of an epic or legendary fish jerks the boat down, so that water splashes up at the end of its hull.
void BoatLean::Jolt(float side) {
    constexpr float TURN = 6, DROP = 3; // per second: largest angles, and world units
    _turning -= side * TURN * _mostAngle;
    _sinking += DROP;
    if (!_splash) {
        SceneObject& place = Object().NewChild("Splash");
        place.SetLayer(GameLayer::Indicator); // photos leave out this layer
        _splash = &ParticlePrefab::Create(SpecialFXBank::Instance().WaterSplashFX, place);
    }
    float end = std::copysign(_boat->HalfWidth(), side);
    _splash->Object().SetWorldPosition({_boat->Object().WorldPosition().X + end, 0, SeaOrder::FightFX});
    _splash->Play();
}

void BoatLean::OnLateUpdate() {
    StandUp(); // in case the application was paused before the last frame was presented
    if (Scene().IsPaused() || (_angle == 0 && _depth == 0)) return; // without drawing, StandUp would not be called
    _uprightPosition = _pivot->Position();
    _uprightRotation = _pivot->Rotation();
    _leans = true;
    _pivot->SetPosition(_uprightPosition - Vec3{0, _depth, 0});
    _pivot->SetRotation(_uprightRotation + _angle);
}

void BoatLean::StandUp() {
    if (!std::exchange(_leans, false)) return;
    _pivot->SetPosition(_uprightPosition);
    _pivot->SetRotation(_uprightRotation);
}

}
