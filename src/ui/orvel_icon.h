#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// Shows one picture, aligned within the widget's zone.
class OrvelIcon : public OrvelWidget {
public:
    static OrvelIcon& Create(OrvelRenderer& renderer);
    static OrvelIcon& Create(StyleRef style, OrvelRenderer& renderer);
    static OrvelIcon& Create(std::string_view spritePath); // scaled to fit the zone

    OrvelIcon& SetOffset(Vec3 offset);
    Vec3 GetOffset() const { return _offset; }
    OrvelIcon& SetRotation(float degrees);
    void SetColor(Color color);
    OrvelRenderer* GetRenderer() const { return _renderer.Live(); }
    SceneObject& Pivot() const { return *_pivot; }
    Bounds GetBounds() const override;

protected:
    void ApplyStyleImpl() override;
    void LayoutImpl(Rect zone) override;
    void Align() override;

private:
    Weak<OrvelRenderer> _renderer;
    SceneObject* _pivot = nullptr;
    Vec3 _offset;
};

}
