// Light edges around fish, drawn as shifted silhouettes behind them. Their objects must be siblings of the fish's
// parts.
#pragma once

#include "engine/render/renderer.h"

namespace tidewake {

class FishSilhouette : public Renderer {
protected:
    void DrawSilhouette(Painter& painter, Vec2 shift, Color color) const;
    Bounds LocalBounds() const override { return {}; } // the edge doesn't count towards the fish's size
};

// A pale rim around the fish on this player's line, so that it stands out from similar fish.
class FishRim : public FishSilhouette {
public:
    FishRim& Setup();

protected:
    void Draw(Painter& painter) const override;
};

// The moonlight on a fish's back. It keeps dark fish visible at night.
class FishMoonlight : public FishSilhouette {
public:
    FishMoonlight& Setup();

protected:
    void Draw(Painter& painter) const override;
};

}
