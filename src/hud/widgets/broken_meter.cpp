#include "hud/widgets/broken_meter.h"

#include "app/session/game_camera_controller.h"
#include "engine/render/mesh_renderer.h"
#include "fishing/world/sea_order.h"
#include "ui/orvel_settings.h"

namespace tidewake {

static constexpr int PIECES = 5;

BrokenMeter& BrokenMeter::Create(SceneObject& parent, const GameCameraController& camera, Vec2 position, Vec2 size,
                                 float scale) {
    SceneObject& object = parent.NewChild("BrokenMeter");
    object.SetLayer(int(OrvelSettings::UILayer::Indicator));
    auto& meter = object.Add<BrokenMeter>();
    meter._camera = &camera;
    meter._position = position;
    meter._size = size;
    meter._scale = scale;
    meter._start = meter.Scene().Time().Game;
    meter._pieces = &object.Add<MeshRenderer>();
    meter._pieces->SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    return meter;
}

// Adds one piece of the bar. The cuts between the pieces are slanted, and the ends of the bar are round. A rim above 0
// makes the piece larger on all sides.
void BrokenMeter::AddPiece(int piece, float rim, Color color, Vec2 offset, float rotation) {
    constexpr int ARC = 8;
    float width = _size.X / PIECES, half = _size.Y / 2, left = width * (float(piece) - PIECES / 2.f);
    float middle = left + width / 2;
    std::vector<Vec2> outline;
    for (float side : {-1.f, 1.f}) {
        if (piece == (side < 0 ? 0 : PIECES - 1)) {
            for (int i = 0; i <= ARC; ++i) {
                float angle = PI * (float(i) / ARC - 0.5f);
                outline.push_back(Vec2{side * (_size.X / 2 - half), 0} +
                                  Vec2{std::cos(angle), std::sin(angle)} * (side * (half + rim)));
            }
        } else {
            float lean = (piece + (side > 0)) % 2 ? half : -half, x = middle + side * (width / 2 + rim);
            outline.push_back({x - side * lean / 2, -side * (half + rim)});
            outline.push_back({x + side * lean / 2, side * (half + rim)});
        }
    }
    Mesh& mesh = _pieces->Plain;
    auto first = uint16_t(mesh.Vertices.size());
    float c = std::cos(rotation * DEGREES), s = std::sin(rotation * DEGREES);
    for (Vec2 at : outline) {
        at.X -= middle;
        mesh.Vertices.push_back({Vec2{middle + at.X * c - at.Y * s, at.X * s + at.Y * c} + offset, {}, color});
    }
    for (size_t i = 1; i + 1 < outline.size(); ++i)
        for (size_t corner : {size_t(0), i, i + 1}) mesh.Indices.push_back(uint16_t(first + corner));
}

void BrokenMeter::OnLateUpdate() {
    constexpr float HOLDS = 0.15f, END = 1.2f, FADE = 0.35f; // seconds
    constexpr float GROWS = 0.3f;                            // share by which the meter swells before it bursts
    constexpr float APART = 2.2f, UP = 3, GRAVITY = 10;      // world units and seconds
    constexpr float SPIN = 110;                              // degrees per second
    constexpr float LOWEST = 0.3f; // distance from the lower edge of the screen, as a share of half its height
    constexpr Color RED{1, 0.12f, 0.1f, 1}, RIM{1, 0.96f, 0.82f, 1};
    auto time = float(Scene().Time().Game - _start);
    if (time >= END) return Object().Destroy();
    // Stay in view while the camera returns to the boat.
    float y = std::max(_position.Y, _camera->MinY() + LOWEST * _camera->HalfHeight());
    Object().SetWorldPosition({_position.X, y, SeaOrder::Fish + 0.1f});
    Object().SetScale(_scale * (1 + GROWS * std::min(1.f, time / HOLDS)));
    float flies = std::max(0.f, time - HOLDS), alpha = std::min(1.f, (END - time) / FADE);
    _pieces->Plain.Clear();
    for (int i = 0; i < PIECES; ++i) {
        float side = float(i) - (PIECES - 1) / 2.f;
        Vec2 offset{side * APART * flies, (UP - std::abs(side)) * flies - GRAVITY / 2 * flies * flies};
        float rotation = -SPIN * (side == 0 ? 0.4f : side) * flies;
        AddPiece(i, 0.1f, RIM.WithAlpha(alpha), offset, rotation);
        AddPiece(i, 0, (time < HOLDS ? WHITE : RED).WithAlpha(alpha), offset, rotation);
    }
}

}
