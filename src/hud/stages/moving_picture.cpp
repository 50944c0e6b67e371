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
    _start = 0.618 * gameStage.Index;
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

void MovingPicture::RemoveFish() {
    std::erase_if(_parts, [](const Part& part) { return part.How == Motion::Leap; });
}

void MovingPicture::Draw(Painter& painter) const {
    SpriteRenderer::Draw(painter);
    auto time = float(std::fmod(Scene().Time().Game, 3600));
    for (const Part& part : _parts) {
        if (part.How == Motion::Rock) {
            float angle = 2.6f * std::sin(1.7f * time), rise = 0.09f * std::sin(1.1f * time);
            DrawPart(painter, *part.Drawn, {{part.At.X, part.At.Y + rise, 0}, angle}, 0, WHITE);
        } else if (part.How == Motion::Swim) {
            Vec2 drift{0.5f * std::sin(0.7f * time), 0.2f * std::sin(1.3f * time)};
            DrawPart(painter, *part.Drawn, {{part.At + drift, 0}, 2 * std::sin(1.3f * time + 1)},
                     16 * std::sin(4 * time), WHITE);
        } else if (part.How == Motion::Leap) {
            DrawLeap(painter, part);
        }
    }
    if (_surface > -INFINITY) DrawWaves(painter);
}

// The fish leaps to the left and then, from there, back to the right.
void MovingPicture::DrawLeap(Painter& painter, const Part& part) const {
    constexpr double PACE = 2.7;   // seconds from leap to leap
    constexpr float FLIGHT = 1.1f; // seconds
    // The way of the fish's middle: how far it leaps, how high, and how deep it is when the leap begins
    const float far = 5.4f, high = _isLocked ? 1.7f : 4.1f, deep = _isLocked ? 1.8f : 2.4f;
    double leaps = Scene().Time().Game / PACE + _start;
    auto since = float((leaps - std::floor(leaps)) * PACE);
    float side = std::fmod(std::floor(leaps), 2) == 0 ? 1.f : -1.f;
    float size = _isLocked ? 0.75f : 1;
    if (since < FLIGHT) {
        float share = since / FLIGHT, slope = 4 * (high + deep) * (1 - 2 * share);
        Vec2 at{side * far * (0.5f - share), 4 * (high + deep) * share * (1 - share) - deep};
        float angle = -std::atan2(slope, far) / DEGREES;
        DrawPart(painter, *part.Drawn, {{part.At + at, 0}, side * angle, {side * size, size, 1}},
                 20 * std::sin(14 * since), _isLocked ? Color{0.45f, 0.45f, 0.6f, 1} : WHITE);
    }
    // The water splashes at once, and again when the nose is back at the surface. The middle crosses it at `out`.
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

void MovingPicture::DrawWaves(Painter& painter) const {
    static const Picture& wave = *Resources::GetPicture("Icons/menuWavePrefab");
    struct Row {
        float Y, Speed, Alpha;
    };
    Vec2 size = Sprite()->Size(), tile = wave.Size();
    for (Row row : {Row{_surface - 0.15f, 0.9f, 0.75f}, Row{_surface - 0.95f, -0.6f, 0.5f}}) {
        auto shift = float(std::fmod(Scene().Time().Game * row.Speed, tile.X));
        if (shift < 0) shift += tile.X;
        for (float x = shift - tile.X; x < size.X; x += tile.X) {
            float from = std::max(0.f, x), to = std::min(size.X, x + tile.X);
            if (to <= from) continue;
            float top = row.Y + 0.4f, low = std::max(-size.Y / 2, top - tile.Y);
            Vec2 uvMin = wave.UvMin(), uvMax = wave.UvMax();
            Vec2 a{Lerp(uvMin.X, uvMax.X, (from - x) / tile.X), Lerp(uvMax.Y, uvMin.Y, (top - low) / tile.Y)};
            Vec2 b{Lerp(uvMin.X, uvMax.X, (to - x) / tile.X), uvMax.Y};
            float left = from - size.X / 2, right = to - size.X / 2;
            const WorldMatrix& world = Object().World();
            painter.AddQuad(*SharedMaterial(), wave.Texture(),
                            {world.Apply(Vec2{left, low}), world.Apply(Vec2{right, low}), world.Apply(Vec2{right, top}),
                             world.Apply(Vec2{left, top})},
                            a, b, WHITE.WithAlpha((_isLocked ? 0.5f : 1.f) * row.Alpha * Alpha()));
        }
    }
}

void MovingPicture::DrawPart(Painter& painter, const Picture& picture, const Transform& place, float bend,
                             Color color) const {
    constexpr int STRIPS = 10;
    const WorldMatrix within = WorldMatrix{}.Of(place);
    Vec2 min = picture.Corner(), size = picture.Size(), uvMin = picture.UvMin(), uvMax = picture.UvMax();
    float radius = bend ? (min.X + size.X) / (bend * DEGREES) : 0;
    auto vertex = [&](float x, float y) {
        Vec2 at = min + size * Vec2{x, y};
        if (radius != 0 && at.X > 0) {
            float angle = at.X / radius;
            at = {(radius - at.Y) * std::sin(angle), radius - (radius - at.Y) * std::cos(angle)};
        }
        return Vertex{within.Apply(at), {Lerp(uvMin.X, uvMax.X, x), Lerp(uvMin.Y, uvMax.Y, y)}, WHITE};
    };
    _mesh.Clear();
    int strips = bend ? STRIPS : 1;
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

void MovingPicture::DrawSprite(Painter& painter, const Picture& picture, Vec2 at, Vec2 size, Color color) const {
    const WorldMatrix& world = Object().World();
    Vec2 min = at - size / 2, max = at + size / 2;
    painter.AddQuad(
        *SharedMaterial(), picture.Texture(),
        {world.Apply(min), world.Apply(Vec2{max.X, min.Y}), world.Apply(max), world.Apply(Vec2{min.X, max.Y})},
        picture.UvMin(), picture.UvMax(), color.WithAlpha(color.A * Alpha()));
}

}
