// A named node in the tree of a scene. It has a placement and owns its components and children.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

// A transform: scale, then rotation about z, then translation.
struct Transform {
    Vec3 Position;
    float Rotation = 0; // degrees, counter-clockwise
    Vec3 Scale{1, 1, 1};
};

// Converts from an object's space to the world: x' = A·x + B·y + Position.X, y' = C·x + D·y + Position.Y.
struct WorldMatrix {
    float A = 1, B = 0, C = 0, D = 1;
    float DepthScale = 1;
    Vec3 Position;

    Vec3 Apply(Vec3 p) const {
        return {A * p.X + B * p.Y + Position.X, C * p.X + D * p.Y + Position.Y, DepthScale * p.Z + Position.Z};
    }
    Vec2 Apply(Vec2 p) const { return {A * p.X + B * p.Y + Position.X, C * p.X + D * p.Y + Position.Y}; }
    Vec3 Undo(Vec3 p) const;
    WorldMatrix Of(const Transform& below) const; // the matrix of a child that has this placement
};

// The name of a class without its namespace, such as "BoatEntity". A class can define a TYPE_NAME to have another name.
template<class T> constexpr const char* TypeNameOf();

class SceneObject : public Tracked {
public:
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    class Scene& Scene() const { return *_scene; }

    // The tree
    SceneObject* Parent() const { return _parent; } // null only for the root
    std::span<const std::unique_ptr<SceneObject>> Children() const { return _children; }
    SceneObject& NewChild(std::string name); // at this object's position, on its layer
    void SetParent(SceneObject& parent, bool keepWorldTransform = false);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);                // siblings of equal depth are drawn in this order
    SceneObject* Find(std::string_view path) const; // by its path from this object, such as "Pivot/Sprite"
    SceneObject* FindBelow(std::string_view name);  // this object or the first one below it that has this name
    bool IsBelow(const SceneObject& other) const;   // true for the object itself, too

    // Marks this object and everything below it as destroyed. They are freed at the next release point, see
    // Scene::RunFrame.
    void Destroy();

    // Components
    template<class T> T& Add();
    template<class T> T* Get() const;      // the first T on this object, or null; T may be an interface
    template<class T> T* GetBelow() const; // the first T on this object or, depth first, below it
    template<class T, class Visit> void ForEachBelow(Visit visit, bool inactiveToo = true) const;
    std::span<const std::unique_ptr<Component>> Components() const { return _components; }

    // An inactive object and everything below it get no updates, run no tasks and are not drawn.
    bool IsActive() const { return _active; }
    bool IsActiveInScene() const { return _activeInScene; }
    void SetActive(bool active);

    // From 0 to 31. A camera draws only the layers in its mask.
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
    const Transform& LocalTransform() const { return _local; }

    // World placement
    const WorldMatrix& World() const;
    Vec3 WorldPosition() const { return World().Position; }
    float WorldRotation() const; // degrees, 0 to 360
    Vec2 WorldScale() const;     // lengths of the x and y axes in the world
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
    void MoveWorld(); // marks the world matrices of this subtree as out of date

    class Scene* _scene;
    SceneObject* _parent = nullptr;
    std::string _name;
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    Transform _local;
    mutable WorldMatrix _world;
    mutable bool _worldKnown = true;
    uint8_t _layer = 0;
    bool _active = true;
    bool _activeInScene = true;
};

// Adds a child object with one component, and names it after that component. Returns the component, so that the caller
// can call its Setup.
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

// The visitor may add components and children. If these come later in the tree, they are visited, too.
template<class T, class Visit> void SceneObject::ForEachBelow(Visit visit, bool inactiveToo) const {
    if (!inactiveToo && !_activeInScene) return;
    for (size_t i = 0; i < _components.size(); ++i)
        if (T* found = dynamic_cast<T*>(_components[i].get()); found && !_components[i]->IsDestroyed()) visit(*found);
    for (size_t i = 0; i < _children.size(); ++i) _children[i]->ForEachBelow<T>(visit, inactiveToo);
}

namespace detail {
// Cuts "BoatEntity" out of "… [T = tidewake::BoatEntity]".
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
