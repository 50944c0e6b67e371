#include "engine/scene_object.h"

#include "engine/scene.h"

namespace tidewake {

Vec3 WorldMatrix::Undo(Vec3 p) const {
    float determinant = A * D - B * C;
    Vec3 q = p - Position;
    float z = DepthScale ? q.Z / DepthScale : 0;
    if (determinant == 0) return {0, 0, z};
    return {(D * q.X - B * q.Y) / determinant, (A * q.Y - C * q.X) / determinant, z};
}

WorldMatrix WorldMatrix::Of(const Transform& below) const {
    float sine = 0, cosine = 1;
    if (below.Rotation != 0) {
        sine = std::sin(below.Rotation * DEGREES);
        cosine = std::cos(below.Rotation * DEGREES);
    }
    float a = cosine * below.Scale.X, b = -sine * below.Scale.Y;
    float c = sine * below.Scale.X, d = cosine * below.Scale.Y;
    return {A * a + B * c,        A * b + B * d, C * a + D * c, C * b + D * d, DepthScale * below.Scale.Z,
            Apply(below.Position)};
}

SceneObject& SceneObject::NewChild(std::string name) {
    auto& child = *_children.emplace_back(new SceneObject(*_scene, std::move(name)));
    child._parent = this;
    child._layer = _layer;
    child._activeInScene = _activeInScene;
    child._worldKnown = false;
    if (_destroyed) child.MarkDestroyed();
    return child;
}

void SceneObject::SetParent(SceneObject& parent, bool keepWorldTransform) {
    if (&parent == _parent || parent.IsBelow(*this)) return;
    Vec3 position = WorldPosition();
    float rotation = WorldRotation();
    Vec2 scale = WorldScale();

    auto& siblings = _parent->_children;
    auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == this; });
    auto self = std::move(*place);
    siblings.erase(place);
    parent._children.push_back(std::move(self));
    _parent = &parent;
    MoveWorld();

    if (keepWorldTransform) {
        Vec2 above = parent.WorldScale();
        SetScale(Vec3{above.X ? std::copysign(scale.X / above.X, _local.Scale.X) : 0,
                      above.Y ? std::copysign(scale.Y / above.Y, _local.Scale.Y) : 0, _local.Scale.Z});
        SetWorldRotation(rotation);
        SetWorldPosition(position);
    }
    SetActiveInScene(_active && parent._activeInScene);
    if (parent._destroyed) MarkDestroyed();
}

int SceneObject::SiblingIndex() const {
    if (!_parent) return 0;
    auto& siblings = _parent->_children;
    return int(std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == this; }) -
               siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = _parent->_children;
    auto from = siblings.begin() + SiblingIndex();
    auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

SceneObject* SceneObject::Find(std::string_view path) const {
    std::string_view name = path.substr(0, path.find('/'));
    for (auto& child : _children)
        if (child->_name == name) {
            if (name.size() == path.size()) return child.get();
            if (SceneObject* found = child->Find(path.substr(name.size() + 1))) return found;
        }
    return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view name) {
    if (_name == name) return this;
    for (auto& child : _children)
        if (SceneObject* found = child->FindBelow(name)) return found;
    return nullptr;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->_parent)
        if (object == &other) return true;
    return false;
}

void SceneObject::Destroy() { MarkDestroyed(); }

void SceneObject::MarkDestroyed() {
    if (!_destroyed) {
        _destroyed = true;
        _scene->_destroyedObjects.push_back(this);
    }
    for (size_t i = 0; i < _components.size(); ++i) _scene->MarkComponent(*_components[i]);
    for (size_t i = 0; i < _children.size(); ++i)
        if (!_children[i]->_destroyed) _children[i]->MarkDestroyed();
}

Component& SceneObject::Attach(std::unique_ptr<Component> owned, const char* typeName, uint8_t hooks, int lateOrder) {
    Component& component = *_components.emplace_back(std::move(owned));
    component._object = this;
    component._scene = _scene;
    component._typeName = typeName;
    component._hooks = hooks;
    component._lateOrder = uint8_t(lateOrder);
    component._objectActive = _activeInScene;
    component._runs = component._enabled && _activeInScene;
    _scene->Adopt(component);
    component.OnCreate();
    if (_destroyed) _scene->MarkComponent(component);
    return component;
}

void SceneObject::SetActive(bool active) {
    if (_active == active) return;
    _active = active;
    SetActiveInScene(active && (!_parent || _parent->_activeInScene));
    if (!active) _scene->_tasks.EndLost();
}

void SceneObject::SetActiveInScene(bool active) {
    if (_activeInScene == active) return;
    _activeInScene = active;
    for (size_t i = 0; i < _components.size(); ++i) {
        _components[i]->_objectActive = active;
        _components[i]->RefreshRuns();
    }
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->SetActiveInScene(active && _children[i]->_active);
}

void SceneObject::SetLayerBelow(int layer) {
    SetLayer(layer);
    for (auto& child : _children) child->SetLayerBelow(layer);
}

void SceneObject::SetPosition(Vec3 position) {
    if (position == _local.Position) return;
    _local.Position = position;
    MoveWorld();
}

void SceneObject::SetRotation(float degrees) {
    if (degrees == _local.Rotation) return;
    _local.Rotation = degrees;
    MoveWorld();
}

void SceneObject::SetScale(Vec3 scale) {
    if (scale == _local.Scale) return;
    _local.Scale = scale;
    MoveWorld();
}

// Marks the world matrices of this object and of all objects below it as out of date. If this object is already marked,
// so are those below it, and the recursion can stop.
void SceneObject::MoveWorld() {
    if (!_worldKnown) return;
    _worldKnown = false;
    for (auto& child : _children) child->MoveWorld();
}

const WorldMatrix& SceneObject::World() const {
    if (!_worldKnown) {
        _world = (_parent ? _parent->World() : WorldMatrix()).Of(_local);
        _worldKnown = true;
    }
    return _world;
}

float SceneObject::WorldRotation() const {
    const WorldMatrix& world = World();
    float degrees = Vec2{world.A, world.C}.Angle();
    if (world.A * world.D - world.B * world.C < 0) degrees += 180; // mirrored: treat the x scale as negative
    return degrees < 0 ? degrees + 360 : degrees;
}

Vec2 SceneObject::WorldScale() const {
    const WorldMatrix& world = World();
    return {Vec2{world.A, world.C}.Length(), Vec2{world.B, world.D}.Length()};
}

void SceneObject::SetWorldPosition(Vec3 position) { SetPosition(_parent ? _parent->ToLocal(position) : position); }

void SceneObject::SetWorldRotation(float degrees) {
    SetRotation(_parent ? degrees - _parent->WorldRotation() : degrees);
}

}
