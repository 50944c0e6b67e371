// A named place in the tree of a scene: a transform, components and children, all of which it owns.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

// Where an object stands: turned about z only, scaled, moved.
struct Placement {
    Vec3 Position;
    float Rotation = 0; // degrees, counter-clockwise
    Vec3 Scale{1, 1, 1};
};

// The same for the whole way up to the root: x' = (A, B) · (x, y) + Position and so on.
struct WorldMatrix {
    float A = 1, B = 0, C = 0, D = 1;
    float DepthScale = 1;
    Vec3 Position;

    Vec3 Apply(Vec3 p) const {
        return {A * p.X + B * p.Y + Position.X, C * p.X + D * p.Y + Position.Y, DepthScale * p.Z + Position.Z};
    }
    Vec2 Apply(Vec2 p) const { return {A * p.X + B * p.Y + Position.X, C * p.X + D * p.Y + Position.Y}; }
    Vec3 Undo(Vec3 p) const;
    WorldMatrix Of(const Placement& below) const; // where something placed within this one stands
};

// "BoatEntity" for BoatEntity; a class may name itself with a TYPE_NAME.
template<class T> constexpr const char* TypeNameOf();

class SceneObject : public Tracked {
public:
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    class Scene& Scene() const { return *_scene; }

    // The tree
    SceneObject* Parent() const { return _parent; } // none for the root alone
    std::span<const std::unique_ptr<SceneObject>> Children() const { return _children; }
    SceneObject& NewChild(std::string name); // at local zero, on this object's layer
    void SetParent(SceneObject& parent, bool keepWorldPlacement = false);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                // equal depths are drawn in this order
    SceneObject* Find(std::string_view path) const; // "Pivot/Sprite", from this object down
    SceneObject* FindBelow(std::string_view name);  // itself included, parents before children
    bool IsBelow(const SceneObject& other) const;   // or the same

    // Destroying marks the whole subtree; memory goes at the next release point.
    void Destroy();

    // Components
    template<class T> T& Add();
    template<class T> T* Get() const;      // the first of this kind on this object; interfaces work too
    template<class T> T* GetBelow() const; // own object first, depth first
    template<class T, class Visit> void ForEachBelow(Visit visit, bool inactiveToo = true) const;
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }

    // An inactive object and all below it get no updates, tasks or drawing.
    bool IsActive() const { return _active; }
    bool IsActiveInScene() const { return _activeInScene; }
    void SetActive(bool active);

    // Cameras choose by layer, 0 to 31.
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = uint8_t(layer); }
    void SetLayerBelow(int layer); // this object and everything below it

    // Local placement, relative to the parent
    Vec3 Position() const { return _local.Position; }
    float Rotation() const { return _local.Rotation; }
    Vec3 Scale() const { return _local.Scale; }
    void SetPosition(Vec3 position);
    void SetRotation(float degrees);
    void SetScale(Vec3 scale);
    void SetScale(float scale) { SetScale(Vec3{scale, scale, scale}); }
    const Placement& LocalPlacement() const { return _local; }

    // World placement
    const WorldMatrix& World() const;
    Vec3 WorldPosition() const { return World().Position; }
    float WorldRotation() const; // degrees, 0 to 360
    Vec2 WorldScale() const;     // lengths of the axes
    void SetWorldPosition(Vec3 position);
    void SetWorldRotation(float degrees);
    Vec3 ToWorld(Vec3 local) const { return World().Apply(local); }
    Vec3 ToLocal(Vec3 world) const { return World().Undo(world); }

private:
    friend class Scene;
    friend class Component;

    SceneObject(class Scene& scene, std::string name) : _scene(&scene), _name(std::move(name)) {}
    Component& Attach(std::unique_ptr<Component> component, const char* typeName, uint8_t hooks, int lateOrder);
    void MarkDestroyed();
    void SetActiveInScene(bool active);
    void MoveWorld(); // the world matrix of this subtree is out of date

    class Scene* _scene;
    SceneObject* _parent = nullptr;
    std::string _name;
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    Placement _local;
    mutable WorldMatrix _world;
    mutable bool _worldKnown = true;
    uint8_t _layer = 0;
    bool _active = true;
    bool _activeInScene = true;
};

// A child object named after the component it carries. The caller then calls Setup.
template<class T> T& NewChild(SceneObject& parent) { return parent.NewChild(TypeNameOf<T>()).template Add<T>(); }
template<class T> T& NewChild(const Component& parent) { return NewChild<T>(parent.Object()); }

template<class T> T& SceneObject::Add() {
    using Hooks = Component::HooksOf<T>;
    return static_cast<T&>(Attach(std::make_unique<T>(), TypeNameOf<T>(), Hooks::HOOKS, Hooks::ORDER));
}

template<class T> T* SceneObject::Get() const {
    for (auto& component : _components)
        if (!component->IsDestroyed())
            if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template<class T> T* SceneObject::GetBelow() const {
    if (T* found = Get<T>()) return found;
    for (auto& child : _children)
        if (T* found = child->GetBelow<T>()) return found;
    return nullptr;
}

// The visitor may add components and children; they are visited too when they come later in the tree.
template<class T, class Visit> void SceneObject::ForEachBelow(Visit visit, bool inactiveToo) const {
    if (!inactiveToo && !_activeInScene) return;
    for (size_t i = 0; i < _components.size(); ++i)
        if (T* found = dynamic_cast<T*>(_components[i].get()); found && !_components[i]->IsDestroyed()) visit(*found);
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->ForEachBelow<T>(visit, inactiveToo);
}

namespace detail {
// "… [T = tidewake::BoatEntity]", cut to its last name
template<class T> constexpr auto CutTypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(text.find("T = ") + 4);
    text = text.substr(0, text.rfind(']'));
    size_t colon = text.substr(0, text.find('<')).rfind(':');
    if (colon != text.npos) text = text.substr(colon + 1);
    std::array<char, 128> name{};
    for (size_t i = 0; i < text.size() && i + 1 < name.size(); ++i) name[i] = text[i];
    return name;
}
template<class T> constexpr auto TYPE_NAME = CutTypeName<T>();
}

template<class T> constexpr const char* TypeNameOf() {
    if constexpr (requires { T::TYPE_NAME; })
        return T::TYPE_NAME;
    else
        return detail::TYPE_NAME<T>.data();
}

}
