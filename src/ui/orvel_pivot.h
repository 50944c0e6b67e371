#pragma once

#include "ui/orvel_widget.h"

namespace tidewake {

// Moves, scales and rotates its children as a group, without laying them out again.
class OrvelPivot : public OrvelWidget {
public:
    static OrvelPivot& Create(Vec3 offset = {});
    static OrvelPivot& Create(StyleRef style, Vec3 offset);
    OrvelPivot& Setup(SceneObject& pivot, Vec3 offset);

    OrvelPivot& SetOffset(Vec3 offset);
    Vec3 GetOffset() const { return _offset; }
    void SetScale(Vec3 scale) { _pivot->SetScale(scale); }
    Vec3 GetScale() const { return _pivot->Scale(); }
    void SetRotation(float degrees) { _pivot->SetRotation(degrees); }
    float GetRotation() const { return _pivot->Rotation(); }
    OrvelWidget& Replace(OrvelWidget& oldChild, OrvelWidget& newChild) override;

protected:
    void AddChild(OrvelWidget& child) override;
    void LayoutChildsImpl() override;

private:
    SceneObject* _pivot = nullptr; // the scene object that carries the child widgets
    Vec3 _offset;
};

}
