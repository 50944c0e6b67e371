#include "fishing/fish/fish_rim.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/painter.h"
#include "engine/render/sprite_renderer.h"
#include "fishing/world/night_light.h"

namespace tidewake {

FishRim& FishRim::Setup() {
    static const auto PALE = [] {
        auto material = std::make_shared<Material>("Quillfen/SpriteSilhouette");
        material->SetTint(Hex(0xFFF6D0));
        return material;
    }();
    SetSharedMaterial(PALE);
    SetVisible(false);
    Object().SetLayer(GameLayer::Indicator); // photos leave out this layer
    Object().SetPosition({0, 0, 0.5f});      // behind this fish, but in front of all others
    return *this;
}

void FishRim::Draw(Painter& painter) const {
    constexpr float WIDTH = 0.06f; // world units
    constexpr int SIDES = 12;
    for (int side = 0; side < SIDES; ++side) {
        float angle = 2 * PI * float(side) / SIDES;
        DrawSilhouette(painter, {WIDTH * std::cos(angle), WIDTH * std::sin(angle)}, WHITE.WithAlpha(Alpha()));
    }
}

void FishSilhouette::DrawSilhouette(Painter& painter, Vec2 shift, Color color) const {
    const Material& plain = *SharedMaterial();
    // Leave out the children of the parts, such as hooks that are stuck in the fish.
    for (auto& part : Object().Parent()->Children()) {
        if (!part->IsActive()) continue;
        WorldMatrix world = part->World();
        world.Position = world.Position + Vec3{shift.X, shift.Y, 0};
        if (auto* body = part->Get<MeshRenderer>())
            painter.Add(plain, body->SharedMaterial()->MainTexture(), world, body->Shape, color);
        if (auto* fin = part->Get<SpriteRenderer>()) {
            const Picture& picture = *fin->Sprite();
            Vec2 min = picture.Corner(), max = min + picture.Size();
            Painter::Corners corners{world.Apply(min), world.Apply(Vec2{max.X, min.Y}), world.Apply(max),
                                     world.Apply(Vec2{min.X, max.Y})};
            painter.AddQuad(plain, picture.Texture(), corners, picture.UvMin(), picture.UvMax(), color);
        }
    }
}

FishMoonlight& FishMoonlight::Setup() {
    // Unlike a silhouette, this material can be drawn in the same batch as the fish.
    static const auto ADDS_LIGHT = std::make_shared<Material>("Quillfen/SpriteAdditive");
    SetSharedMaterial(ADDS_LIGHT);
    Object().SetPosition({0, 0, 0.4f}); // behind this fish, but in front of all others
    return *this;
}

void FishMoonlight::Draw(Painter& painter) const {
    constexpr Vec2 TO_MOON{0.035f, 0.06f}; // world units
    constexpr Color MOONLIGHT = Hex(0xBFEBFF);
    float dark = NightLight::DarknessOnBoats(painter.Light());
    if (dark <= 0) return;
    painter.Shine();
    DrawSilhouette(painter, TO_MOON, MOONLIGHT.WithAlpha(Alpha() * dark));
}

}
