#include "ui/orvel_icon.h"

#include "ui/orvel_align.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_util.h"

namespace tidewake {

OrvelIcon& OrvelIcon::Create(OrvelRenderer& renderer) { return Create(OrvelSettings::DefaultStyle(), renderer); }
OrvelIcon& OrvelIcon::Create(std::string_view spritePath) { return Create(OrvelSpriteRenderer::Create(spritePath)); }
OrvelIcon& OrvelIcon::Create(StyleRef style, OrvelRenderer& renderer) {
    auto& icon = OrvelUtil::Create<OrvelIcon>(std::move(style));
    icon._pivot = &icon.Object().NewChild("Pivot");
    icon._renderer = renderer;
    icon.AttachVisual(renderer);
    renderer.Object().SetParent(*icon._pivot);
    return icon;
}

OrvelIcon& OrvelIcon::SetOffset(Vec3 offset) {
    if (offset == _offset) return *this;
    _offset = offset;
    SetLayoutDirty();
    return *this;
}

OrvelIcon& OrvelIcon::SetRotation(float degrees) {
    _pivot->SetRotation(degrees);
    return *this;
}

void OrvelIcon::SetColor(Color color) {
    if (_renderer.Live()) _renderer->SetColor(color);
}

Bounds OrvelIcon::GetBounds() const {
    Renderer* drawn = _renderer.Live() ? _renderer->GetRenderer() : nullptr;
    return drawn ? drawn->WorldBounds() : OrvelWidget::GetBounds();
}

void OrvelIcon::LayoutImpl(Rect zone) {
    OrvelWidget::LayoutImpl(zone);
    if (_renderer.Live()) _renderer->SetRect({0, 0, ZoneWidth(), ZoneHeight()});
}

// Measures the picture in the icon's own space, so that an animation that scales or rotates the icon doesn't matter.
void OrvelIcon::Align() {
    if (!_pivot) return;
    Bounds drawn = BoundsWithin(*_pivot);
    if (drawn.IsEmpty()) return;
    Vec2 at = -drawn.Center(), free = (Vec2{ZoneWidth(), ZoneHeight()} - drawn.Size()) / 2;
    Vec2 side = SideOf(GetAlignment());
    if (side.X != 0) at.X += AlignmentOffset + side.X * free.X;
    if (side.Y != 0) at.Y += AlignmentOffset + side.Y * free.Y;
    _pivot->SetPosition({at.X + _offset.X, at.Y + _offset.Y, _offset.Z});
}

void OrvelIcon::ApplyStyleImpl() {
    OrvelWidget::ApplyStyleImpl();
    if (CurrentStyleData() && CurrentStyleData()->Color) SetColor(*CurrentStyleData()->Color);
}

}
