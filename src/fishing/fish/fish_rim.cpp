#include "fishing/fish/fish_rim.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/painter.h"
#include "engine/render/sprite_renderer.h"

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

// Draws the fish's silhouette several times, shifted a little in all directions.
void FishRim::Draw(Painter& painter) const {
    constexpr float WIDTH = 0.06f; // world units
    constexpr int SIDES = 12;
    const Material& pale = *SharedMaterial();
    Color color = WHITE.WithAlpha(Alpha());
    auto toAllSides = [](const SceneObject& part, auto draw) {
        for (int side = 0; side < SIDES; ++side) {
            float angle = 2 * PI * float(side) / SIDES;
            WorldMatrix world = part.World();
            world.Position = world.Position + Vec3{WIDTH * std::cos(angle), WIDTH * std::sin(angle), 0};
            draw(world);
        }
    };
    // Leave out the children of the parts, such as hooks that are stuck in the fish.
    for (auto& part : Object().Parent()->Children()) {
        if (!part->IsActive()) continue;
        if (auto* body = part->Get<MeshRenderer>())
            toAllSides(*part, [&](const WorldMatrix& world) {
                painter.Add(pale, body->SharedMaterial()->MainTexture(), world, body->Shape, color);
            });
        if (auto* fin = part->Get<SpriteRenderer>()) {
            const Picture& picture = *fin->Sprite();
            Vec2 min = picture.Corner(), max = min + picture.Size();
            toAllSides(*part, [&](const WorldMatrix& world) {
                Painter::Corners corners{world.Apply(min), world.Apply(Vec2{max.X, min.Y}), world.Apply(max),
                                         world.Apply(Vec2{min.X, max.Y})};
                painter.AddQuad(pale, picture.Texture(), corners, picture.UvMin(), picture.UvMax(), color);
            });
        }
    }
}

}
