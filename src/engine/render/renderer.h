// Base of everything that is drawn. Order: far before near by world z, then by place in the scene tree.
//
// An own kind of renderer overrides Draw, which hands its triangles to the painter (engine/render/painter.h), and
// LocalBounds.
#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene_object.h"

namespace tidewake {

class Painter;

class Renderer : public Component {
public:
    // The material may be shared with other renderers; without one nothing is drawn.
    const MaterialRef& SharedMaterial() const { return _material; }
    void SetSharedMaterial(MaterialRef material) { _material = std::move(material); }

    // Hidden renderers stay enabled components. Bounds leave them out only when asked to.
    bool IsVisible() const { return _visible; }
    void SetVisible(bool visible) { _visible = visible; }

    float Alpha() const { return _alpha; } // multiplies the colour; faders set it for a whole subtree
    void SetAlpha(float alpha) { _alpha = alpha; }

    Bounds WorldBounds() const;                       // of what it draws; empty when that is nothing
    Bounds BoundsIn(const WorldMatrix& matrix) const; // as if it stood there

    // Some camera's view touched it in the last frame that was drawn, faded out or not. Work that only shows can wait
    // for it.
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

// The union of what is drawn by an object and everything below it; a point at the object when that is nothing.
Bounds BoundsBelow(const SceneObject& object);

// The same in the object's own space, its own placement left out, inactive ones included; empty when that is nothing.
Bounds BoundsWithin(const SceneObject& object);

// For every renderer of an object and below it, inactive ones too
void SetAlphaBelow(const SceneObject& object, float alpha);
void SetTintBelow(const SceneObject& object, Color tint); // sprites only; black leaves their outlines

}
