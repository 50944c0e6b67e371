#include "hud/stages/moving_picture.h"

#include "common/drawing_facts.h"
#include "common/enum_util.h"
#include "engine/render/painter.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "gamedata/game_stage_database.h"

namespace tidewake {

MovingPicture& MovingPicture::Setup(const GameStageConfig& gameStage, const Picture* picture, bool isLocked) {
    SpriteRenderer::Setup(picture);
    _isLocked = isLocked;
    _start = 0.618f * float(gameStage.Index);
    JsonNode facts = DrawingFacts::Of("postcards", gameStage.WorldId.c_str());
    if (!facts) return *this;
    if (double surface; facts.Member("surface").Read(surface)) _surface = float(surface);
    for (JsonNode part : facts.Member("parts").Items()) {
        std::string how, path;
        part.Member("how").Read(how);
        part.Member("picture").Read(path);
        _parts.push_back({EnumUtil::Parse(how, Motion::None, true), Resources::GetPicture(path),
                          DrawingFacts::Point(part.Member("at"))});
    }
    return *this;
}

void MovingPicture::Draw(Painter& painter) const {
    SpriteRenderer::Draw(painter);
    auto time = float(Scene().Time().Game);
    for (const Part& part : _parts) {
        Transform place{{part.At, 0}};
        float bend = 0, alpha = 1;
        switch (part.How) {
        case Motion::Leap: DrawLeap(painter, part, time); continue;
        case Motion::Fall:
        case Motion::Rise:
        case Motion::Spit: DrawMany(painter, part, time); continue;
        case Motion::Rock:
            place.Position.Y += 0.09f * std::sin(1.1f * time);
            place.Rotation = 2.6f * std::sin(1.7f * time);
            break;
        case Motion::Swim:
            place.Position += Vec3{0.5f * std::sin(0.7f * time), 0.2f * std::sin(1.3f * time), 0};
            place.Rotation = 2 * std::sin(1.3f * time + 1);
            if (_isLocked) { // smaller, and farther left, to leave space for the lock
                place.Position.X -= 0.8f;
                place.Scale = {0.85f, 0.85f, 1};
            }
            bend = 16 * std::sin(4 * time);
            break;
        case Motion::Turn: place.Rotation = -40 * time; break;
        case Motion::Sweep: // turns around an upright axis
            place.Scale.X = std::cos(1.2f * time);
            alpha = 0.2f + 0.8f * std::abs(place.Scale.X);
            break;
        case Motion::Pulse: alpha = 0.5f + 0.5f * std::sin(2.6f * time); break;
        case Motion::None: break;
        }
        DrawPart(painter, *part.Drawn, place, bend, LightOn(part).WithAlpha(alpha));
    }
    if (_surface > -INFINITY) DrawWaves(painter, time);
}

Color MovingPicture::LightOn(const Part& part) const {
    constexpr float LIT = 9; // the landmark's light ends here
    return _isLocked && part.At.X > LIT ? Color{0.45f, 0.45f, 0.6f, 1} : WHITE;
}

void MovingPicture::DrawMany(Painter& painter, const Part& part, float time) const {
    bool falls = part.How == Motion::Fall, rises = part.How == Motion::Rise;
    int count = falls ? 40 : 8;
    float pace = falls ? 0.12f : rises ? 0.25f : 0.7f; // ways per second
    Vec2 corner = Sprite()->Size() / 2;
    for (int i = 0; i < count; ++i) {
        // Returns a number from 0 to 1 that looks random, but is the same in each frame.
        auto any = [i](float step) { return std::fmod(float(i + 1) * step, 1.f); };
        float way = std::fmod(time * pace * (0.7f + 0.6f * any(0.731f)) + any(0.618f), 1.f);
        Vec2 at = part.At;
        if (falls) // from the upper edge to the water, anywhere to the right of the part's place
            at = {Lerp(at.X, corner.X, any(0.4656f)) + 0.3f * std::sin(time + float(i)), Lerp(corner.Y, _surface, way)};
        else if (rises)
            at = {at.X + 2 * any(0.4656f) - 1 + 0.3f * std::sin(8 * way + float(i)), Lerp(at.Y, corner.Y, way)};
        else
            at += {(2 * any(0.4656f) - 1) * 5 * way, 6.5f * way * (1 - 1.7f * way)};
        float size = 0.5f + 0.5f * any(0.377f), alpha = std::min({1.f, 10 * way, 5 * (1 - way)});
        DrawSprite(painter, *part.Drawn, at, part.Drawn->Size() * size, LightOn(part).WithAlpha(alpha));
    }
}

// The fish leaps to the left and then, from there, back to the right.
void MovingPicture::DrawLeap(Painter& painter, const Part& part, float time) const {
    constexpr float PACE = 2.6f;   // seconds from leap to leap
    constexpr float FLIGHT = 1.2f; // seconds
    // The path of the fish's middle: its width, and how far it reaches above and below the surface
    const float far = 5.4f, high = _isLocked ? 1.7f : 4.1f, deep = _isLocked ? 1.8f : 2.4f;
    float leaps = time / PACE + _start, since = (leaps - std::floor(leaps)) * PACE;
    float side = std::fmod(std::floor(leaps), 2.f) == 0 ? 1.f : -1.f;
    float size = _isLocked ? 0.75f : 1;
    if (since < FLIGHT) {
        float share = since / FLIGHT, slope = 4 * (high + deep) * (1 - 2 * share);
        Vec2 at{side * far * (0.5f - share), 4 * (high + deep) * share * (1 - share) - deep};
        float angle = -std::atan2(slope, far) / DEGREES;
        DrawPart(painter, *part.Drawn, {{part.At + at, 0}, side * angle, {side * size, size, 1}},
                 20 * std::sin(14 * since), LightOn(part));
    }
    // The water splashes when the fish appears, and again when its nose is back at the surface. `out` and `back` are
    // shares of the flight: until the fish's middle is above the water, and until its nose is back.
    float nose = 2.3f * size, out = 0.5f - 0.5f * std::sqrt(high / (high + deep));
    float back = 0.5f + 0.5f * std::sqrt(std::max(0.f, high - nose) / (high + deep));
    Vec2 way{side * far * (0.5f - out), 0};
    DrawSplash(painter, part.At + way, since / FLIGHT * 1.4f);
    DrawSplash(painter, part.At - way, (since / FLIGHT - back) * 1.4f);
}

void MovingPicture::DrawSplash(Painter& painter, Vec2 at, float age) const {
    if (age <= 0 || age >= 1) return;
    static const Picture &foam = *Resources::GetPicture("Particles/foam"),
                         &drop = *Resources::GetPicture("Particles/dot");
    Color color = Hex(0xF4FFFC).WithAlpha((_isLocked ? 0.6f : 1.f) * std::min(1.f, 3 * (1 - age)));
    float size = _isLocked ? 0.75f : 1;
    DrawSprite(painter, foam, at, Vec2{4 + age, 6 * std::sin(PI * std::sqrt(age))} * size, color);
    for (int i = -4; i <= 4; ++i) {
        constexpr std::array SPEEDS{9.f, 6.5f, 8.f, 5.f, 6.f};
        Vec2 way{0.75f * float(i) * age, SPEEDS[size_t(std::abs(i))] * age * (1.5f - 2 * age)};
        float width = (i % 2 ? 0.36f : 0.56f) * (1 - 0.4f * age);
        if (way.Y > 0) DrawSprite(painter, drop, at + way * size, Vec2{width, width} * size, color);
    }
}

// Two rows of waves roll in opposite directions. The waves repeat, and their picture is wider than the card by one
// repetition.
void MovingPicture::DrawWaves(Painter& painter, float time) const {
    static const Picture& waves = *Resources::GetPicture("Icons/menuWavesPrefab");
    float width = Sprite()->Size().X, height = waves.Size().Y, shown = width / waves.Size().X;
    auto row = [&](float top, float way, float alpha) {
        float from = (1 - shown) * (way - std::floor(way));
        DrawSprite(painter, waves, {0, top - height / 2}, {width, height},
                   WHITE.WithAlpha(_isLocked ? alpha / 2 : alpha), from, from + shown);
    };
    row(_surface + 0.25f, -0.13f * time, 0.75f);
    row(_surface - 0.55f, 0.09f * time, 0.5f);
}

void MovingPicture::DrawPart(Painter& painter, const Picture& picture, const Transform& place, float bend,
                             Color color) const {
    const int strips = bend != 0 ? 10 : 1;
    const WorldMatrix within = WorldMatrix{}.Of(place);
    Vec2 min = picture.Corner(), size = picture.Size(), uvMin = picture.UvMin(), uvMax = picture.UvMax();
    auto vertex = [&](float x, float y) {
        Vec2 at = picture.Bent(min + size * Vec2{x, y}, bend);
        return Vertex{within.Apply(at), {Lerp(uvMin.X, uvMax.X, x), Lerp(uvMin.Y, uvMax.Y, y)}, WHITE};
    };
    _mesh.Clear();
    for (int i = 0; i < strips; ++i) {
        float from = float(i) / float(strips), to = float(i + 1) / float(strips);
        std::array<Vertex, 4> corners{vertex(from, 0), vertex(to, 0), vertex(to, 1), vertex(from, 1)};
        size_t first = _mesh.Vertices.size();
        for (size_t c = 0; c < 4; ++c) { // cut off what is under water
            const Vertex &a = corners[c], &b = corners[(c + 1) % 4];
            float above = a.Position.Y - _surface, next = b.Position.Y - _surface;
            if (above >= 0) _mesh.Vertices.push_back(a);
            if ((above >= 0) == (next >= 0)) continue;
            float share = above / (above - next);
            _mesh.Vertices.push_back({Lerp(a.Position, b.Position, share), Lerp(a.Uv, b.Uv, share), WHITE});
        }
        for (size_t last = first + 2; last < _mesh.Vertices.size(); ++last)
            for (size_t index : {first, last - 1, last}) _mesh.Indices.push_back(uint16_t(index));
    }
    painter.Add(*SharedMaterial(), picture.Texture(), Object().World(), _mesh, color.WithAlpha(color.A * Alpha()));
}

void MovingPicture::DrawSprite(Painter& painter, const Picture& picture, Vec2 at, Vec2 size, Color color, float from,
                               float to) const {
    const WorldMatrix& world = Object().World();
    Vec2 min = at - size / 2, max = at + size / 2, uvMin = picture.UvMin(), uvMax = picture.UvMax();
    painter.AddQuad(
        *SharedMaterial(), picture.Texture(),
        {world.Apply(min), world.Apply(Vec2{max.X, min.Y}), world.Apply(max), world.Apply(Vec2{min.X, max.Y})},
        {Lerp(uvMin.X, uvMax.X, from), uvMin.Y}, {Lerp(uvMin.X, uvMax.X, to), uvMax.Y},
        color.WithAlpha(color.A * Alpha()));
}

}
