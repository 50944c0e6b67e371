// Gives a scene object its behaviour. Derive from Component, override the virtual functions that you need, such as
// OnUpdate, and keep them protected.
#pragma once

#include "engine/task.h"
#include "engine/tracked.h"

namespace tidewake {

class Scene;
class SceneObject;

class Component : public Tracked {
public:
    virtual ~Component() = default;

    SceneObject& Object() const { return *_object; }
    class Scene& Scene() const { return *_scene; }
    const char* TypeName() const { return _typeName; }

    // Destroys this component but not its object. The component is freed at the next release point, see
    // Scene::RunFrame.
    void Destroy();

    // A disabled component gets no updates, but keeps its tasks and events.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);

    // Stops the task that the handle refers to, and starts a new one, which ends with this component. The handle is set
    // before the new task's first step.
    void Start(TaskHandle& handle, Task task);
    TaskHandle Start(Task task);
    void After(TaskHandle& handle, Wait wait, std::function<void()> action);
    void After(Wait wait, std::function<void()> action); // for example After(Seconds(2), [this] { Hide(); })

    bool CanRunTasks() const { return _objectActive && !_destroyed; }

protected:
    Component() = default;

    virtual void OnCreate() {}      // called by SceneObject::Add, before the caller's Setup
    virtual void OnStart() {}       // once, before the first update
    virtual void OnFixedUpdate() {} // each fixed step, before the physics
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}            // after all updates, tasks and tweens; see LATE_ORDER
    virtual void OnEnabledChanged(bool on) {} // after this component, its object or a parent was enabled or disabled
    // Called before the component is freed, parents first. Weak references still work here.
    virtual void OnDestroy() {}

    // The order of the late updates: 0 for what the camera follows, 1 for the camera, 2 for what follows the camera. A
    // component that needs 1 or 2 declares its own LATE_ORDER.
    static constexpr int LATE_ORDER = 0;

private:
    friend class Scene;
    friend class SceneObject;
    friend class Renderer;
    friend class Painter;

    enum Hook : uint8_t { START = 1, FIXED_UPDATE = 2, UPDATE = 4, LATE_UPDATE = 8 };
    template<class T> struct HooksOf;

    void RefreshRuns(); // call it after changing _enabled, _objectActive or _destroyed

    SceneObject* _object = nullptr;
    class Scene* _scene = nullptr;
    const char* _typeName = "";
    uint8_t _hooks = 0;
    uint8_t _lateOrder = 0;
    bool _draws = false; // true for a Renderer, so that drawing needs no dynamic_cast
    bool _enabled = true;
    bool _objectActive = true; // true if the object and all objects above it are active
    bool _runs = true;         // enabled, active and not destroyed, so it gets updates
};

// Finds out at compile time which of the functions OnStart, OnFixedUpdate, OnUpdate and OnLateUpdate T overrides. The
// scene never calls the others, so they cost nothing.
template<class T> struct Component::HooksOf : T {
    template<class Member> static constexpr bool Is = !std::is_same_v<Member, void (Component::*)()>;
    static constexpr uint8_t HOOKS =
        (Is<decltype(&HooksOf::OnStart)> ? START : 0) | (Is<decltype(&HooksOf::OnFixedUpdate)> ? FIXED_UPDATE : 0) |
        (Is<decltype(&HooksOf::OnUpdate)> ? UPDATE : 0) | (Is<decltype(&HooksOf::OnLateUpdate)> ? LATE_UPDATE : 0);
    static constexpr int ORDER = T::LATE_ORDER;
};

}
