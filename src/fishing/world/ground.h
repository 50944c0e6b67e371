// The floor of the sea: a rolling curve, the same for all clients in a room, with plants and other decorations. Also
// the dunes in front of the floor.
#pragma once

#include "engine/component.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"

namespace tidewake {

class MeshRenderer;
class PlantGlow;
struct GameParameters;

// The curve of the floor. All clients in a room compute the same curve, because the server sends them the same
// parameters for the constructor.
class GroundCurve {
public:
    GroundCurve() = default;
    GroundCurve(float width, float groundDepth, float curveRandomValue);
    const std::vector<Vec2>& Points() const { return _points; } // about one every 2 world units; empty for a tiny world
    float GetGroundY(Vec2 position) const;

private:
    std::vector<Vec2> _points;
};

enum class GroundDecorationFrequency : uint8_t { Common, Rare, VeryRare, Unique };

struct Decoration {
    const class Picture* Picture = nullptr;
    GroundDecorationFrequency Frequency = GroundDecorationFrequency::Common;
    bool Sways = false;
    Color Glow = CLEAR; // colour of its light at night; transparent if it doesn't glow
};

class Ground : public Component {
public:
    // The skin is the folder of the world's pictures, such as "WorldTropical".
    Ground& Setup(const std::string& skin, const GameParameters& parameters);
    // Builds a dune in front of the floor, with some decorations. The dune is nearer to the camera, so it moves faster
    // across the screen. Row 1 is in front of row 0.
    Ground& SetupDune(const std::string& skin, const GameParameters& parameters, SceneObject& camera, int row);
    void SetTint(Color tint);
    const GroundCurve& Curve() const { return _curve; }

private:
    void BuildFloor(const std::string& skin, const std::vector<Vec2>& points);
    void AddHaze(Color color);
    void Decorate(GroundDecorationFrequency frequency, std::vector<Decoration> decorations, float chance,
                  class Random& random);
    void AddDecoration(const Decoration& look, Vec3 position, float rotation);

    GroundCurve _curve;
    MeshRenderer* _floor = nullptr;
    bool _isBlue = false;          // whether the floor is blue in daylight
    MeshRenderer* _haze = nullptr; // null in places without haze
    PlantGlow* _glow = nullptr;
};

// A plant or another decoration on the floor. A swaying decoration leans at its foot, and its upper parts follow later
// and bend further.
class GroundDecoration : public Component {
public:
    GroundDecoration& Setup(const Decoration& look);
    void SetTint(Color tint);

protected:
    void OnUpdate() override;

private:
    void Bend(double turn);

    bool _sways = false, _glows = false;
    float _phase = 0;
    Picture _bent; // the picture in its current shape, if the decoration sways
};

// The light around all decorations that glow at night. It is a single renderer, because a scene object for each light
// would cost more than the decoration itself.
class PlantGlow : public Renderer {
public:
    PlantGlow& Setup();
    void Add(Vec2 position, Color color); // ignored close to another light

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override { return {}; }

private:
    struct Light {
        Vec2 Position;
        class Color Color;
    };

    std::vector<Light> _lights;
    const Picture* _picture = nullptr;
};

}
