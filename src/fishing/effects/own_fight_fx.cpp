#include "fishing/effects/own_fight_fx.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "engine/motion/particle_system.h"
#include "engine/render/mesh_renderer.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/particle_player.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "fishing/hook/hook_entity.h"
#include "fishing/world/sea_order.h"
#include "fishing/world/water_renderer.h"
#include "gamedata/fish_database.h"

namespace tidewake {

OwnFightFX& OwnFightFX::Setup(const SpecialFXBank& bank, const GameCameraController& camera, const WaterRenderer& water,
                              EntityEvents& entityEvents) {
    _bank = &bank;
    _camera = &camera;
    _water = &water;
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    Object().SetPosition({0, 0, SeaOrder::FightFX});
    SceneObject& light = Object().NewChild("Light");
    light.SetPosition({0, 0, SeaOrder::FightLight - SeaOrder::FightFX});
    _light = &light.Add<MeshRenderer>();
    _light->SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    _light->SetVisible(false);
    _player = &NewChild<ParticlePlayer>(*this).Setup(1);
    _spray = &ParticlePrefab::Create(bank.LineSprayFX, Object());
    _wake = &ParticlePrefab::Create(bank.FishWakeFX, Object());
    _sparkles = &ParticlePrefab::Create(bank.GreatFishFX, Object());
    for (ParticlePrefab* effect : {_spray, _wake, _sparkles}) effect->Object().SetActive(true);
    entityEvents.EntityMessageEvent.Join(*this, &OwnFightFX::OnEntityMessage);
    return *this;
}

void OwnFightFX::OnEntityMessage(const EntityMessage& message) {
    if (auto* hooked = message.As<EMFishHooked>(); hooked && hooked->Hook->IsMaster()) {
        _fish = hooked->Fish;
        _rarity = _fish->Config().Rarity;
        if (!_fish->HP() && hooked->Hook->Boat()) ShowBite(*hooked->Hook->Boat()); // otherwise, it escapes at once
    }
    auto* broken = message.As<EMLineBreak>();
    if (broken && broken->Boat->IsMaster() && broken->Fish) _escapedAt = Scene().Time().Game;
}

void OwnFightFX::ShowBite(const BoatEntity& boat) {
    constexpr Vec3 BEHIND_FISH{0, 0, 0.5f};
    constexpr float LEAST = 1, MOST = 1.5f; // scale of the burst
    constexpr float OVER_HAT = 3.4f;        // height of the exclamation mark: above the emote button, too
    constexpr float ROOM = 1.8f;            // between the mark and the top of the view, which may move
    constexpr float SIDES = 4;              // between the mark and the sides of the view, where the buttons are
    size_t rarity = std::clamp(size_t(_rarity), size_t(1), _bank->BiteFX.size()) - 1;
    ParticlePrefab& burst = _player->AttachParticleFX(_bank->BiteFX[rarity], _fish->MouthPivot());
    burst.Attach(_fish->MouthPivot(), BEHIND_FISH);
    burst.Object().SetScale(std::clamp(_fish->DrawnLength() / 2, LEAST, MOST));
    SceneObject& head = boat.Fisher()->HeadAnchor();
    float x = boat.Position().X, middle = _camera->GetPosition().X;
    float reach = std::max(0.f, _camera->HalfWidth() - SIDES); // 0 if the view is narrow
    float aside = std::clamp(x, middle - reach, middle + reach) - x;
    if (head.WorldPosition().Y + OVER_HAT + ROOM < _camera->MaxY())
        _player->AttachParticleFX(_bank->BiteAlertFX, head).Attach(head, {aside, OVER_HAT, -5});
}

void OwnFightFX::OnLateUpdate() {
    constexpr float FADE = 0.35f;                                     // seconds
    constexpr float NARROW = 1.6f;                                    // least radius of the light
    bool isHooked = _fish.Live() && _fish->BitHook() && !_fish->HP(); // otherwise, the fish tears itself loose at once
    bool escapes = Escapes();
    float step = Scene().Time().Step;
    if (isHooked || escapes) {
        _middle = Object().ToLocal(_fish->DrawnMiddle()).XY();
        _radius = std::max(NARROW, 0.6f * _fish->DrawnLength());
    }
    ShowPull();
    float change = escapes ? -step / FishEntity::ESCAPE : (isHooked ? step : -step) / FADE;
    _strength = std::clamp(_strength + change, 0.f, 1.f);
    _light->SetVisible(_strength > 0);
    _light->SetAlpha(escapes ? std::sqrt(_strength) : _strength);
    if (_strength > 0) ShapeLight();
}

bool OwnFightFX::Escapes() const {
    return _fish.Live() && !_fish->BitHook() && Scene().Time().Game < _escapedAt + FishEntity::ESCAPE;
}

void OwnFightFX::ShowPull() {
    constexpr float STARTS = 0.1f, ENDS = 0.4f; // seconds in which the sea gets darker, and brighter again
    constexpr float FLASH = 0.3f;               // length of the flash in seconds
    constexpr float TILT = 20;                  // most degrees by which the spray leans towards the fish
    constexpr float CLEAR = 0.4f;   // a fish less than this below the surface would be hidden by spray and wake
    constexpr float NUMBERS = 1.3f; // seconds after a bite without a wake, so that the numbers are easy to read
    constexpr float LEAST = 0.6f, MOST = 1.6f; // scale of the wake; a larger one would hide too much
    const BoatEntity* boat = _fish.Live() && _fish->BitHook() ? _fish->BitHook()->Boat() : nullptr;
    bool isDeep = _fish.Live() && _fish->DrawnMiddle().Y + _fish->DrawnHeight() / 2 < -CLEAR;
    bool pulls = boat && _fish->IsFighting && isDeep;
    bool leavesWake = (pulls && Scene().Time().Game > _fish->BittenAt() + NUMBERS) || (isDeep && Escapes());
    if (pulls) {
        constexpr float LIGHT = 0.7f, STRONG = 1.4f; // scale of the spray for the weakest and the strongest fish
        Vec2 tip = Object().ToLocal(boat->Fisher()->BentTip()->WorldPosition()).XY(), fish = _fish->Position().XY();
        float share = tip.Y > fish.Y ? std::clamp(tip.Y / (tip.Y - fish.Y), 0.f, 1.f) : 0;
        _spray->Object().SetPosition({Lerp(tip.X, fish.X, share), 0, 0});
        _spray->Object().SetScale(Lerp(LIGHT, STRONG, _fish->PullStrength()));
        _spray->Object().SetRotation(-TILT * std::clamp((fish.X - tip.X) / 4, -1.f, 1.f));
    }
    // Special fish show their element instead.
    bool sparkles = boat && _fish->IsInWater() && _rarity >= Rarity::Epic && !_fish->Config().SpecialFish();
    if (sparkles) {
        _sparkles->Object().SetWorldPosition({_fish->DrawnMiddle(), SeaOrder::FightFX});
        _sparkles->FitTo(*_fish);
    }
    if (leavesWake) {
        float turn = _fish->Object().WorldRotation() * DEGREES;
        Vec2 tail = _fish->DrawnMiddle() + Vec2{std::cos(turn), std::sin(turn)} * (0.4f * _fish->DrawnLength());
        _wake->Object().SetWorldPosition({tail, SeaOrder::FightFX});
        _wake->Object().SetRotation(_fish->Object().Rotation());
        _wake->Object().SetScale(std::clamp(_fish->DrawnLength() / 2, LEAST, MOST));
    }
    float step = Scene().Time().Step;
    _pull = std::clamp(_pull + (pulls || Escapes() ? step / STARTS : -step / ENDS), 0.f, 1.f);
    _flash = std::max(0.f, _flash - step / FLASH);
    auto play = [](ParticlePrefab& effect, bool& plays, bool now) {
        if (std::exchange(plays, now) != now) now ? effect.Particle().Play() : effect.Particle().Stop();
    };
    if (pulls && !_pulls) _flash = 1;
    play(*_spray, _pulls, pulls);
    play(*_wake, _leavesWake, leavesWake);
    play(*_sparkles, _areSparklesOn, sparkles);
}

// Covers the visible water with a grid whose colours change with the distance from the fish.
void OwnFightFX::ShapeLight() {
    constexpr Color LIGHT[] = {{0.93f, 1, 0.86f, 0.55f}, // up to Rarity::Uncommon
                               {0.5f, 1, 0.5f, 0.6f},    // rare
                               {0.87f, 0.45f, 1, 0.7f},  // epic
                               {1, 0.8f, 0.2f, 0.8f}};   // legendary
    constexpr Color DARK{0.02f, 0.1f, 0.27f, 1};
    constexpr float RESTING = 0.5f, PULLING = 0.7f; // alpha of the darkness
    constexpr float CELL = 0.75f;
    constexpr float BLEND = 2.6f; // width of the ring in which light turns into darkness
    constexpr float SHALLOW = 2;  // depth down to which the darkness increases
    Color lit = LIGHT[std::clamp(int(_rarity) - int(Rarity::Uncommon), 0, int(std::size(LIGHT)) - 1)];
    lit.A = std::min(1.f, lit.A + 0.15f * _flash);
    float radius = _radius * (1 + 0.5f * _flash);
    Mesh& grid = _light->Plain;
    grid.Clear();
    int left = int(std::floor(_camera->MinX() / CELL)), columns = int(std::ceil(_camera->MaxX() / CELL)) - left + 1;
    int rows = std::max(0, int(std::ceil(-_camera->MinY() / CELL))) + 1;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            Vec2 at{float(left + column) * CELL, float(-row) * CELL};
            float share = std::clamp(((at - _middle).Length() - 0.4f * radius) / (radius + BLEND), 0.f, 1.f);
            Color dark = DARK.WithAlpha(Lerp(RESTING, PULLING, _pull) * std::min(1.f, -at.Y / SHALLOW));
            if (row == 0) at.Y = _water->GetHeight(at.X); // follows the waves
            grid.Vertices.push_back({at, {}, Lerp(lit, dark, share * share * (3 - 2 * share))});
        }
    for (int row = 0; row + 1 < rows; ++row)
        for (int column = 0; column + 1 < columns; ++column)
            for (int corner : {0, 1, columns, 1, columns + 1, columns})
                grid.Indices.push_back(uint16_t(row * columns + column + corner));
}

}
