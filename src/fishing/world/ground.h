// The floor of the sea: a rolling curve that clients of one room share, with what grows and lies on it; and the dunes
// before it.
#pragma once

#include "engine/component.h"
#include "engine/render/picture.h"

namespace tidewake {

class MeshRenderer;
struct GameParameters;

// The curve alone: the server builds the same.
class GroundCurve {
public:
    GroundCurve() = default;
    GroundCurve(float width, float groundDepth, float curveRandomValue);
    const std::vector<Vec2>& Points() const { return _points; } // one every 2 world units; none for a tiny world
    float GetGroundY(Vec2 position) const;

private:
    std::vector<Vec2> _points;
};

enum class GroundDecorationFrequency : uint8_t { Common, Rare, VeryRare, Unique };

struct Decoration {
    const class Picture* Picture = nullptr;
    GroundDecorationFrequency Frequency = GroundDecorationFrequency::Common;
    bool Sways = false, Glows = false;
};

class Ground : public Component {
public:
    // The skin names the world's pictures: "WorldTropical".
    Ground& Setup(const std::string& skin, const GameParameters& parameters);
    // A dune nearer than all that swims, with what the tide left there: it passes faster. Row 1 lies before row 0.
    Ground& SetupDune(const std::string& skin, const GameParameters& parameters, SceneObject& camera, int row);
    void SetTint(Color tint);
    const GroundCurve& Curve() const { return _curve; }

private:
    void BuildFloor(const std::string& skin, const std::vector<Vec2>& points);
    void Decorate(GroundDecorationFrequency frequency, std::vector<Decoration> decorations, float chance,
                  class Random& random);
    void AddDecoration(const Decoration& look, Vec3 position, float rotation);

    GroundCurve _curve;
    MeshRenderer* _floor = nullptr;
};

// Sways while somebody can see it: its foot leans, and what is above follows later and farther.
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
    Picture _bent; // of what sways
};

}
