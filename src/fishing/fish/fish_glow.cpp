#include "fishing/fish/fish_glow.h"

#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "engine/random.h"
#include "engine/render/painter.h"
#include "engine/resources.h"
#include "engine/scene.h"

namespace tidewake {

FishGlow& FishGlow::Setup(const char* fishId, Element element) {
    static const auto PLAIN = std::make_shared<Material>("Sprites/Default");
    SetSharedMaterial(PLAIN);
    _mote = Resources::GetPicture("Particles/mote" + std::string(EnumUtil::Name(element)));
    if (JsonNode facts = DrawingFacts::Of("fish", fishId))
        for (JsonNode pivot : facts.Member("glow").Items()) _pivots.push_back(DrawingFacts::Point(pivot));
    _phase = Random::Global().Float(0, 10);
    return *this;
}

void FishGlow::Draw(Painter& painter) const {
    // SIZE is the maximum width of a mote, and WAY how far it moves to each side, in world units.
    constexpr float SIZE = 0.9f, WAY = 0.07f;
    constexpr float PACE = 0.35f; // cycles per second
    painter.Shine();
    const WorldMatrix& world = Object().World();
    float turn = 2 * PI * PACE * (float(Scene().Time().Game) + _phase);
    for (Vec2 pivot : _pivots) {
        turn += 2.5f; // gives each mote its own phase
        Vec2 middle = pivot + Vec2{std::sin(0.7f * turn), std::sin(turn)} * WAY;
        float half = SIZE / 2 * (0.85f + 0.15f * std::cos(turn));
        Painter::Corners corners{world.Apply(middle + Vec2{-half, -half}), world.Apply(middle + Vec2{half, -half}),
                                 world.Apply(middle + Vec2{half, half}), world.Apply(middle + Vec2{-half, half})};
        if (painter.Sees(corners)) // check first, because Texture() may read a file
            painter.AddQuad(*SharedMaterial(), _mote->Texture(), corners, _mote->UvMin(), _mote->UvMax(),
                            WHITE.WithAlpha(Alpha()));
    }
}

}
