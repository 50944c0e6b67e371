#include "fishing/world/ground.h"

#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "common/mathfx.h"
#include "engine/physics/collider.h"
#include "engine/random.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/painter.h"
#include "engine/render/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "fishing/world/night_light.h"
#include "fishing/world/parallax.h"
#include "fishing/world/sea_order.h"
#include "gamedata/game_parameters.h"

namespace tidewake {

namespace {
constexpr float FLOOR_DEPTH = 20;

std::vector<Decoration> DecorationsOf(const std::string& skin) {
    JsonNode world = DrawingFacts::Of("worlds", skin.c_str());
    std::vector<Decoration> decorations;
    for (JsonNode plant : world ? world.Member("plants").Items() : std::vector<JsonNode>()) {
        std::string name, frequency, glow;
        Decoration& decoration = decorations.emplace_back();
        plant.Member("name").Read(name);
        plant.Member("frequency").Read(frequency);
        plant.Member("sways").Read(decoration.Sways);
        if (plant.Member("glow").Read(glow); !glow.empty()) decoration.Glow = ColorUtil::Parse(glow);
        decoration.Picture = Resources::GetPicture("World/" + skin + "/" + name);
        decoration.Frequency = EnumUtil::Parse(frequency, GroundDecorationFrequency::Common, true);
    }
    return decorations;
}
}

GroundCurve::GroundCurve(float width, float groundDepth, float curveRandomValue) {
    int count = int(std::floor(width * 0.5f));
    if (count < 2) return;
    for (int i = 0; i < count; ++i) {
        auto at = float(i);
        float y = (std::sin(at * curveRandomValue) + std::sin((1 - curveRandomValue) * at)) * 0.5f + groundDepth;
        _points.push_back({at / float(count - 1) * width - width / 2, y});
    }
}

float GroundCurve::GetGroundY(Vec2 position) const {
    if (_points.empty()) return position.Y;
    size_t nearest = 0;
    for (size_t i = 1; i < _points.size(); ++i)
        if ((_points[i] - position).Length() < (_points[nearest] - position).Length()) nearest = i;
    auto between = [&](const Vec2& a, const Vec2& b) {
        return Lerp(a.Y, b.Y, std::clamp((position.X - a.X) / (b.X - a.X), 0.f, 1.f));
    };
    if (position.X > _points[nearest].X)
        return nearest + 1 == _points.size() ? _points[nearest].Y : between(_points[nearest], _points[nearest + 1]);
    return nearest == 0 ? position.Y : between(_points[nearest - 1], _points[nearest]);
}

Ground& Ground::Setup(const std::string& skin, const GameParameters& parameters) {
    _curve = GroundCurve(parameters.Width, parameters.GroundDepth, parameters.GroundCurveRandomValue);
    if (_curve.Points().empty()) return *this;
    Object().SetPosition({0, 0, SeaOrder::Floor});
    BuildFloor(skin, _curve.Points());
    std::string haze;
    if (JsonNode world = DrawingFacts::Of("worlds", skin.c_str())) world.Member("haze").Read(haze);
    if (!haze.empty()) AddHaze(ColorUtil::Parse(haze));
    auto& collider = Object().Add<EdgeCollider>();
    collider.Friction = 0.4f;
    collider.Points = _curve.Points();

    Random random{uint64_t(parameters.DecorationRandomSeed)};
    std::vector<Decoration> decorations = DecorationsOf(skin);
    using Often = GroundDecorationFrequency;
    Decorate(Often::Common, decorations, 0.8f, random);
    Decorate(Often::Rare, decorations, 0.6f, random);
    Decorate(Often::VeryRare, decorations, 0.25f, random);
    Decorate(Often::Unique, decorations, 1, random);
    return *this;
}

Ground& Ground::SetupDune(const std::string& skin, const GameParameters& parameters, SceneObject& camera, int row) {
    auto near = float(row);
    float pace = 1.12f + 0.18f * near, depth = parameters.GroundDepth - 2.1f - 1.6f * near;
    Object().SetPosition({0, 0, row ? SeaOrder::Dune : SeaOrder::FarDune});
    _curve = GroundCurve(parameters.Width * pace, depth, parameters.GroundCurveRandomValue / (2 + near));
    auto& points = _curve.Points();
    if (points.empty()) return *this;
    BuildFloor(skin, points);
    Object().Add<Parallax>().Setup(camera).SetPace(pace);

    std::vector<Decoration> litter = DecorationsOf(skin);
    using Often = GroundDecorationFrequency;
    std::erase_if(litter, [](const Decoration& found) {
        return found.Sways || found.Frequency == Often::Common || found.Frequency == Often::Unique;
    });
    Random random{uint64_t(parameters.DecorationRandomSeed + row)};
    for (float x = points[0].X; x < points.back().X && !litter.empty(); x += random.Float(3, 7)) {
        float y = _curve.GetGroundY({x, depth}) - random.Float(0.1f, 0.5f); // partly hidden behind the dune's crest
        AddDecoration(litter[size_t(random.Int(0, int(litter.size())))], {x, y, 0.1f}, random.Float(-20, 20));
    }
    return *this;
}

void Ground::BuildFloor(const std::string& skin, const std::vector<Vec2>& points) {
    SceneObject& object = Object().NewChild("Floor");
    _floor = &object.Add<MeshRenderer>();
    auto material = std::make_shared<Material>("Sprites/Default");
    material->SetMainTexture(Resources::FindTexture("World/" + skin + "/floor"));
    _floor->SetSharedMaterial(std::move(material));
    constexpr float BAND = 1.5f; // height of the textured band in world units; the floor below it has a single colour
    std::string sand;
    if (JsonNode world = DrawingFacts::Of("worlds", skin.c_str())) world.Member("sand").Read(sand);
    Color deep = sand.empty() ? WHITE : ColorUtil::Parse(sand);
    _isBlue = deep.R < 0.8f * deep.B;
    for (size_t i = 0; i < points.size(); ++i) {
        Vec2 normal{0, 1};
        if (i > 0 && i + 1 < points.size()) {
            Vec2 way = points[i] - points[i - 1];
            normal = Vec2{-way.Y, way.X}.Normalized();
        }
        float u = float(i) / 2; // the picture is 4 world units wide
        // The texture repeats, so at v = 0 or 1 its first and last rows would mix. Stay just inside.
        _floor->Shape.Vertices.push_back({points[i], {u, 0.99f}, WHITE});
        _floor->Shape.Vertices.push_back({points[i] - normal * BAND, {u, 0.01f}, WHITE});
        _floor->Plain.Vertices.push_back({points[i] - normal * BAND, {}, deep});
        _floor->Plain.Vertices.push_back({points[i] - normal * FLOOR_DEPTH, {}, deep});
    }
    for (Mesh* strip : {&_floor->Shape, &_floor->Plain})
        for (size_t i = 0; i + 1 < points.size(); ++i)
            for (size_t corner : {0, 2, 1, 2, 3, 1}) strip->Indices.push_back(uint16_t(2 * i + corner));
    _glow = &NewChild<PlantGlow>(*this).Setup();
}

// Adds a layer of water between the plants and the fish. It fades out above most plants.
void Ground::AddHaze(Color color) {
    constexpr float HEIGHTS[] = {-0.4f, 2.7f, 3.5f}; // of the corners above the floor, in world units
    SceneObject& object = Object().NewChild("Haze");
    object.SetPosition({0, 0, 0.05f}); // between the floor and the plants
    _haze = &object.Add<MeshRenderer>();
    _haze->SetSharedMaterial(std::make_shared<Material>("Sprites/Default"));
    Mesh& mesh = _haze->Plain;
    for (size_t i = 0; i < _curve.Points().size(); ++i) {
        for (float height : HEIGHTS)
            mesh.Vertices.push_back(
                {_curve.Points()[i] + Vec2{0, height}, {}, height == HEIGHTS[2] ? color.WithAlpha(0) : color});
        if (i > 0)
            for (size_t corner : {6, 5, 3, 5, 2, 3, 5, 4, 2, 4, 1, 2})
                mesh.Indices.push_back(uint16_t(3 * i + 3 - corner));
    }
}

void Ground::Decorate(GroundDecorationFrequency frequency, std::vector<Decoration> decorations, float chance,
                      Random& random) {
    std::erase_if(decorations, [&](const Decoration& decoration) { return decoration.Frequency != frequency; });
    auto& points = _curve.Points();
    float width = points.back().X - points[0].X;
    int tries = frequency == GroundDecorationFrequency::Unique ? int(decorations.size()) : int(std::nearbyint(width));
    Vec2 before = points[0];
    size_t next = 0;
    for (int i = 0; i < tries && !decorations.empty(); ++i) {
        if (random.Float(0, 1) > chance) continue;
        size_t chosen = size_t(random.Int(0, int(decorations.size())));
        float jitter = Random::Global().Float(-0.1f, 0.1f);
        float x = std::max(before.X, points[0].X + jitter + width / float(tries) * float(i));
        float y = _curve.GetGroundY({x, before.Y});

        AddDecoration(decorations[chosen], {x, y - 0.05f, 0.1f + 0.1f * float(frequency)},
                      Vec2{std::max(0.f, x - before.X), y - before.Y}.Angle());
        if (next + 1 < points.size()) {
            before = points[next];
            if (x >= points[next + 1].X) ++next;
        }
        if (frequency == GroundDecorationFrequency::Unique) decorations.erase(decorations.begin() + long(chosen));
    }
}

void Ground::AddDecoration(const Decoration& look, Vec3 position, float rotation) {
    SceneObject& object = Object().NewChild("Decoration");
    object.SetPosition(position);
    object.SetRotation(rotation);
    object.Add<GroundDecoration>().Setup(look);
    if (_glow && look.Glow.A > 0) _glow->Add(position.XY() + Vec2{0, 0.6f}, look.Glow);
}

// The light of the night is blue, which would make yellow sand look grey. To make the sand look blue, too, tint it with
// a stronger blue than everything else. At dawn and dusk, tint pale sand with a stronger orange, because it would look
// grey, too.
void Ground::SetTint(Color tint) {
    float red = tint.R / tint.B, blueness = std::clamp(1.5f * (1 - red), 0.f, 1.f);
    float warmth = _isBlue ? 0 : std::clamp(10 * (tint.R - tint.G), 0.f, 1.f);
    Color onSand =
        tint * Lerp(WHITE, {red, tint.G / tint.B, 1, 1}, blueness) * Lerp(WHITE, {1, 0.86f, 0.72f, 1}, warmth);
    if (_floor) _floor->SharedMaterial()->SetTint(onSand);
    Object().ForEachBelow<GroundDecoration>([tint](GroundDecoration& decoration) { decoration.SetTint(tint); });
    if (_glow) _glow->SetAlpha(NightLight::DarknessOf(tint));
    if (!_haze) return; // the haze fades out at night, when the plants glow
    _haze->SharedMaterial()->SetTint(tint);
    _haze->SetAlpha(1 - NightLight::DarknessOf(tint));
    _haze->SetVisible(_haze->Alpha() > 0);
}

GroundDecoration& GroundDecoration::Setup(const Decoration& look) {
    _sways = look.Sways;
    _glows = look.Glow.A > 0;
    _phase = Object().WorldPosition().X;
    auto& sprite = Object().Add<SpriteRenderer>().Setup(look.Picture);
    if (_sways) {
        _bent = *look.Picture;
        _bent.Core.Clear();
        sprite.SetSprite(&_bent);
        Bend(0);
    }
    bool isUnique = look.Frequency == GroundDecorationFrequency::Unique;
    Object().SetScale(isUnique ? Random::Global().Float(1.25f, 1.5f) : Random::Global().Float(2, 2.5f));
    return *this;
}

// Decorations that glow hardly change with the light.
void GroundDecoration::SetTint(Color tint) {
    Object().Get<SpriteRenderer>()->SetTint(_glows ? Lerp(tint, WHITE, 0.78f) : tint);
}

PlantGlow& PlantGlow::Setup() {
    static const auto ADDS_LIGHT = std::make_shared<Material>("Quillfen/SpriteAdditive");
    SetSharedMaterial(ADDS_LIGHT);
    _picture = Resources::GetPicture("Particles/glow");
    Object().SetPosition({0, 0, -0.05f}); // in front of the floor, which the light falls on
    return *this;
}

void PlantGlow::Add(Vec2 position, Color color) {
    constexpr float APART = 2.2f; // world units between two lights; closer ones would add up to white
    if (std::ranges::none_of(_lights, [&](const Light& light) { return (light.Position - position).Length() < APART; }))
        _lights.push_back({position, color});
}

void PlantGlow::Draw(Painter& painter) const {
    constexpr float HALF = 1.3f, BRIGHT = 0.36f; // half the width of a light in world units, and its alpha
    constexpr double PERIOD = 5;                 // seconds in which a light gets brighter and darker
    if (Alpha() <= 0) return;
    const WorldMatrix& world = Object().World();
    double turn = Scene().Time().Game * 2 * PI / PERIOD;
    for (const Light& light : _lights) {
        Vec2 at = light.Position;
        Painter::Corners corners{world.Apply(at + Vec2{-HALF, -HALF}), world.Apply(at + Vec2{HALF, -HALF}),
                                 world.Apply(at + Vec2{HALF, HALF}), world.Apply(at + Vec2{-HALF, HALF})};
        if (!painter.Sees(corners)) continue;
        float breath = 0.75f + 0.25f * float(std::sin(turn + double(at.X)));
        painter.AddQuad(*SharedMaterial(), _picture->Texture(), corners, _picture->UvMin(), _picture->UvMax(),
                        light.Color.WithAlpha(Alpha() * BRIGHT * breath));
    }
}

void GroundDecoration::OnUpdate() {
    constexpr float PERIOD = 7, AMPLITUDE = 3; // seconds, degrees
    if (!_sways || !Object().Get<SpriteRenderer>()->WasDrawn()) return;
    double turn = Scene().Time().Game * 2 * PI / PERIOD + _phase;
    Object().SetRotation(AMPLITUDE * float(std::sin(turn)));
    Bend(turn);
}

void GroundDecoration::Bend(double turn) {
    constexpr size_t ROWS = 9;
    // How far the tip bends, as a share of the height, and how late it follows the foot, in radians
    constexpr float FAR = 0.09f, LATE = 1.6f;
    Vec2 min = _bent.Corner(), size = _bent.Size(), uvMin = _bent.UvMin(), uvMax = _bent.UvMax();
    float height = min.Y + size.Y;
    Mesh& shape = _bent.Shape;
    shape.Clear();
    for (size_t row = 0; row < ROWS; ++row) {
        float share = float(row) / (ROWS - 1), y = min.Y + size.Y * share, up = std::max(0.f, y / height);
        float x = min.X - height * FAR * up * up * float(std::sin(turn - double(LATE * up)));
        float v = Lerp(uvMin.Y, uvMax.Y, share);
        shape.Vertices.push_back({{x, y}, {uvMin.X, v}, WHITE});
        shape.Vertices.push_back({{x + size.X, y}, {uvMax.X, v}, WHITE});
        if (row > 0)
            for (size_t corner : {-2, -1, 0, -1, 1, 0}) shape.Indices.push_back(uint16_t(2 * row + corner));
    }
}

}
