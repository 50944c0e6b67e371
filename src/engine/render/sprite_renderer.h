#pragma once

#include "engine/render/picture.h"
#include "engine/render/renderer.h"

namespace tidewake {

// Draws one picture at its natural size, around its pivot.
class SpriteRenderer : public Renderer {
public:
    SpriteRenderer& Setup(const Picture* picture, Color color = WHITE);

    const Picture* Sprite() const { return _picture; }
    void SetSprite(const Picture* picture); // null draws nothing
    Color Tint() const { return _color; }
    void SetTint(Color color) { _color = color; }

    void SetBend(float degrees) { _bend = degrees; } // see Picture::Bent

protected:
    void Draw(Painter& painter) const override;
    Bounds LocalBounds() const override;

private:
    void DrawBent(Painter& painter, Color color) const;

    const Picture* _picture = nullptr;
    Color _color;
    float _bend = 0;
};

}
