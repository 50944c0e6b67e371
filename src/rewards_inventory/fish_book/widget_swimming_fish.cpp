#include "rewards_inventory/fish_book/widget_swimming_fish.h"

#include "common/mathfx.h"
#include "engine/scene.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_animator.h"
#include "hud/widgets/widget_particle.h"
#include "ui/orvel_prefab.h"
#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

WidgetSwimmingFish& WidgetSwimmingFish::Create(const FishConfig& fish, bool isCaught, float range) {
    auto& widget = OrvelUtil::Create<WidgetSwimmingFish>(OrvelSettings::DefaultStyle());
    widget.Setup(widget.Object().NewChild("Pivot"), {});

    std::string folder = fish.GetPrefabPath();
    folder.resize(folder.size() - std::string_view("Prefab").size());
    SceneObject& holder = tidewake::Scene::Current().Root().NewChild("Fish");
    widget._animator = &NewChild<FishAnimator>(holder).Setup(folder, fish.Id.c_str());
    widget._animator->Object().SetPosition(-BoundsWithin(holder).Center());
    if (!isCaught) {
        widget._animator->MeshPivot().Get<MeshRenderer>()->SharedMaterial()->SetTint(BLACK);
        SetTintBelow(holder, BLACK); // the other parts
    }
    widget._drawing = &widget.Add(OrvelPrefab::Create(holder));
    widget._bubbles = &widget.Add(WidgetParticle::Create(&SpecialFXBank::Instance().FishBubblesFX, {0, 0, -0.1f}));
    widget._range = range;
    widget._pace = 0.65f / (1 + 0.2f * fish.GetLengthMeters()); // large fish are slower
    // The fish starts near the middle of the zone, on its way to the left. The exact place depends on the species, so
    // that the fish of a page don't turn at the same time.
    widget._way = PI * (0.35f + 0.3f * float(fish.HashedId() % 100) / 100);
    return widget;
}

void WidgetSwimmingFish::Hurry() {
    _haste = 1;
    _bubbles->Play();
}

void WidgetSwimmingFish::OnUpdate() {
    constexpr float CALMS = 1.5f; // seconds
    constexpr float TURN = 0.3f;  // seconds in which the fish turns round
    constexpr float FRONT = 0.2f; // how long it looks from the front, as a share of its length
    float step = Scene().Time().Step;
    _haste = std::max(0.f, _haste - step / CALMS);
    _way += step * _pace * (1 + 5 * _haste);
    _animator->SetSpeed(1 + _haste);
    _animator->SetMouthOpened(_haste > 0.4f);
    SetOffset({_range * ZoneWidth() * std::cos(_way), 0.04f * ZoneHeight() * std::sin(2 * _way), 0});
    float turn = 2 * step / TURN;
    _facing = std::clamp(_facing + (std::sin(_way) > 0 ? turn : -turn), -1.f, 1.f);
    SetScale({std::copysign(std::max(FRONT, std::abs(_facing)), _facing), 1, 1});
}

}
