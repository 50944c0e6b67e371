#include "fishing/hook/fishing_line_renderer.h"

#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/sea_order.h"

namespace tidewake {

static constexpr float WIDTH = 0.08f, FIGHT_WIDTH = 0.13f; // upper limits in world units

FishingLineRenderer& FishingLineRenderer::Setup(SceneObject& rod, const std::string& linePath) {
    _rod = rod;
    _line = &Object().Add<LineRenderer>();
    auto material = std::make_shared<Material>("Sprites/Default");
    material->SetMainTexture(Resources::FindTexture(linePath)); // null gives a plain line
    _line->SetSharedMaterial(std::move(material));
    _line->PixelWidth = 5;
    _line->MostWidth = WIDTH;
    _line->TextureLength = 0.64f;
    _line->Points.resize(KNOTS + 2);
    return *this;
}

void FishingLineRenderer::Unlock() {
    _locked = false;
    if (!_rod.Live() || !_hook.Live()) return;
    _rodEnd = _rod->WorldPosition().XY();
    for (int i = 0; i < KNOTS; ++i)
        _knots[size_t(i)] = {Lerp(_rod->WorldPosition(), _hook->WorldPosition(), float(i + 1) / (KNOTS + 1)).XY(), {}};
}

// Simulates the line as a chain that is a little shorter than the distance between its ends. This keeps the line taut,
// and makes it follow the ends with some delay.
void FishingLineRenderer::OnFixedUpdate() {
    constexpr float TAUT = 0.8f, GRAVITY = 0.981f, DRAG = 2;
    if (_locked || HasSnapped() || !_hook.Live()) return;
    if (_rod.Live()) _rodEnd = _rod->WorldPosition().XY();
    _hookEnd = _hook->WorldPosition().XY();
    float step = Scene().Time().FixedStep, link = TAUT * (_hookEnd - _rodEnd).Length() / (KNOTS + 1);
    std::array<Vec2, KNOTS> before;
    for (size_t i = 0; i < KNOTS; ++i) {
        Knot& knot = _knots[i];
        before[i] = knot.Position;
        knot.Velocity = (knot.Velocity + Vec2{0, -GRAVITY * step}) / (1 + DRAG * step);
        knot.Position += knot.Velocity * step;
    }
    auto pull = [link](Vec2& end, Vec2& other, float endShare, float otherShare) {
        Vec2 way = other - end;
        float tooLong = way.Length() - link;
        if (tooLong <= 0) return;
        Vec2 move = way.Normalized() * tooLong;
        end += move * endShare;
        other -= move * otherShare;
    };
    for (int round = 0; round < 8; ++round) {
        Vec2 rod = _rodEnd, hook = _hookEnd;
        pull(rod, _knots[0].Position, 0, 1);
        for (size_t i = 0; i + 1 < KNOTS; ++i) pull(_knots[i].Position, _knots[i + 1].Position, 0.5f, 0.5f);
        pull(_knots[KNOTS - 1].Position, hook, 1, 0);
    }
    for (size_t i = 0; i < KNOTS; ++i) _knots[i].Velocity = (_knots[i].Position - before[i]) / step;
}

void FishingLineRenderer::Snap() {
    if (HasSnapped()) return;
    _snappedAt = Scene().Time().Game;
    _rodEnd = _line->Points.front();
    _hookEnd = _line->Points.back();
    _line->Points.resize(24); // enough for a round curl
}

// The line flies up, curls from its loose end and gets shorter. Then it hangs down from the rod and fades.
void FishingLineRenderer::DrawSnapped() {
    constexpr float WHIP = 0.7f, END = 1.4f, FADE = 0.3f; // seconds; after WHIP, the line is back at the rod
    constexpr float LEFT = 5, THICK = 0.2f;               // world units; LEFT is what stays on the rod
    constexpr float LIFT = 90, CURL = 400;                // degrees
    constexpr Color RED{1, 0.25f, 0.2f, 1};
    auto time = float(Scene().Time().Game - _snappedAt);
    if (time >= END) return Object().Destroy();
    Vec2 way = _hookEnd - _rodEnd;
    float side = way.X < 0 ? -1.f : 1.f, share = time / END, wave = std::sin(PI * std::sqrt(share));
    float length = Lerp(way.Length(), LEFT, std::sqrt(std::min(1.f, time / WHIP)));
    float angle = Lerp(way.Angle(), -90, share * share) + side * LIFT * wave;
    std::vector<Vec2>& points = _line->Points;
    points[0] = _rod.Live() ? _rod->WorldPosition().XY() : _rodEnd;
    for (size_t i = 1; i < points.size(); ++i) {
        float along = float(i) / float(points.size() - 1);
        float heading = (angle + side * CURL * wave * along * along) * DEGREES;
        points[i] = points[i - 1] + Vec2{std::cos(heading), std::sin(heading)} * (length / float(points.size() - 1));
    }
    _line->MostWidth = THICK;
    _line->PixelWidth = INFINITY;
    _line->Tint = RED.WithAlpha(std::min(1.f, (END - time) / FADE));
}

void FishingLineRenderer::OnLateUpdate() {
    if (HasSnapped()) return DrawSnapped();
    if (!_hook.Live()) return;
    Vec3 rod = _rod.Live() ? _rod->WorldPosition() : Vec3(_rodEnd, Object().WorldPosition().Z);
    Vec2 hook = _hook->WorldPosition().XY();
    auto& points = _line->Points;
    points.front() = rod.XY();
    points.back() = hook;
    // A strained line trembles like a string: it swings across its length in three waves.
    constexpr float LIGHT = 0.07f, STRONG = 0.18f; // world units at full tension, for the weakest and strongest fish
    constexpr float BITE = 0.3f;                   // world units right after a bite
    constexpr double PACE = 70;                    // radians per second
    Vec2 way = (hook - rod.XY()).Normalized(), across{-way.Y, way.X};
    float tremor = (Lerp(LIGHT, STRONG, _strength) * _tension * _tension + BITE * _jerk) *
                   float(std::sin(PACE * std::fmod(Scene().Time().Game, 1000)));
    for (size_t i = 0; i < KNOTS; ++i) {
        float share = float(i + 1) / (KNOTS + 1);
        // The rod is drawn in a boat that may lean, see BoatLean, while the knots hang from an upright boat.
        Vec2 knot = _locked ? Lerp(rod.XY(), hook, share) : _knots[i].Position + (rod.XY() - _rodEnd) * (1 - share);
        points[i + 1] = knot + across * (tremor * std::sin(3 * PI * share));
    }
    // With a fish on it, the line is thicker, and in front of all other fish.
    bool holdsFish = _tension > 0 || _jerk > 0;
    _line->MostWidth = holdsFish ? FIGHT_WIDTH : WIDTH;
    Object().SetWorldPosition({rod.X, rod.Y, holdsFish ? SeaOrder::FightLine : rod.Z});
}

}
