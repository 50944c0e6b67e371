// The floor of the sea: a rolling curve that clients of one room share, with what grows and lies on it.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class MeshRenderer;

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
    std::string Picture;
    bool Sways = false, Glows = false;
};

class Ground : public Component {
public:
    // The skin names the world's pictures: "WorldTropical".
    Ground& Setup(const std::string& skin, float width, float groundDepth, float curveRandomValue,
                  int decorationRandomSeed);
    void SetTint(Color tint);
    const GroundCurve& Curve() const { return _curve; }

private:
    void BuildFloor(const std::string& skin, const std::vector<Vec2>& points);
    void Decorate(GroundDecorationFrequency frequency, std::vector<Decoration> decorations, float chance, int tries,
                  float width, class Random& random);

    GroundCurve _curve;
    MeshRenderer* _floor = nullptr;
};

// Sways while somebody can see it.
class GroundDecoration : public Component {
public:
    GroundDecoration& Setup(const Decoration& look, GroundDecorationFrequency frequency);
    void SetTint(Color tint);

protected:
    void OnUpdate() override;

private:
    bool _sways = false, _glows = false;
    float _phase = 0;
};

}
