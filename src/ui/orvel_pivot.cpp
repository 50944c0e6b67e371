#include "ui/orvel_pivot.h"

#include "ui/orvel_settings.h"
#include "ui/orvel_util.h"

namespace tidewake {

OrvelPivot& OrvelPivot::Create(Vec3 offset) { return Create(OrvelSettings::DefaultStyle(), offset); }
OrvelPivot& OrvelPivot::Create(StyleRef style, Vec3 offset) {
    auto& pivot = OrvelUtil::Create<OrvelPivot>(std::move(style));
    return pivot.Setup(pivot.Object().NewChild("Pivot"), offset);
}

OrvelPivot& OrvelPivot::Setup(SceneObject& pivot, Vec3 offset) {
    _pivot = &pivot;
    return SetOffset(offset);
}

OrvelPivot& OrvelPivot::SetOffset(Vec3 offset) {
    if (offset == _offset) return *this;
    _offset = offset;
    _pivot->SetPosition(offset); // nothing inside needs to be laid out again
    return *this;
}

void OrvelPivot::AddChild(OrvelWidget& child) {
    OrvelWidget::AddChild(child);
    child.Object().SetParent(*_pivot);
    child.Object().SetPosition({});
}

OrvelWidget& OrvelPivot::Replace(OrvelWidget& oldChild, OrvelWidget& newChild) {
    OrvelWidget::Replace(oldChild, newChild);
    newChild.Object().SetParent(*_pivot);
    newChild.Object().SetPosition({});
    return oldChild;
}

void OrvelPivot::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    _pivot->SetPosition(_offset);
}

}
