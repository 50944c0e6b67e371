// Base of everything that is drawn. Renderers are drawn from far to near by world z, then in the order of the scene
// tree.
//
// For a new kind of renderer, override LocalBounds and Draw, which passes triangles to the painter
// (engine/render/painter.h).
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace tidewake {

class Painter;

class Renderer : public Component {
public:
    // The material may be shared with other renderers. Without a material, nothing is drawn.
    const MaterialRef& SharedMaterial() const { return _material; }
    void SetSharedMaterial(MaterialRef material) { _material = std::move(material); }

    // A hidden renderer isn't drawn, but stays enabled, and BoundsBelow and BoundsWithin include it.
    bool IsVisible() const { return _visible; }
    void SetVisible(bool visible) { _visible = visible; }

    float Alpha() const { return _alpha; } // multiplies the alpha of all its colours
    void SetAlpha(float alpha) { _alpha = alpha; }

    bool IsLit = true; // if false, it is as bright at night as by day

    Bounds WorldBounds() const;                       // of what it draws; empty if it draws nothing
    Bounds BoundsIn(const WorldMatrix& matrix) const; // WorldBounds if the object had this world matrix

    // True if a part of this renderer was in a camera's view in the last frame, even if its alpha was 0. While this is
    // false, code can skip work that only changes how the renderer looks.
    bool WasDrawn() const;

protected:
    friend class Painter;
    Renderer();
    virtual void Draw(Painter& painter) const = 0;
    virtual Bounds LocalBounds() const = 0;

private:
    MaterialRef _material;
    bool _visible = true;
    float _alpha = 1;
    mutable uint64_t _drawnFrame = 0;
};

// The area that an object and everything below it cover. If they draw nothing, this is the object's position.
Bounds BoundsBelow(const SceneObject& object);

// Like BoundsBelow, but in the object's own space, and empty if nothing is drawn.
Bounds BoundsWithin(const SceneObject& object);

// These change the renderers on the object and below it, even inactive ones.
void SetAlphaBelow(const SceneObject& object, float alpha);
void SetTintBelow(const SceneObject& object, Color tint); // changes only sprites

}
