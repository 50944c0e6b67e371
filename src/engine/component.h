// What gives a scene object its behaviour. Derive, override the hooks you need, and keep them protected.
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

    // Takes off this component alone, at the next release point.
    void Destroy();

    // A disabled component gets no updates, but keeps its tasks and events.
    bool IsEnabled() const { return _enabled; }
    void SetEnabled(bool enabled);

    // Starts a task that ends with this component, and ends what the handle named before. It is filled before the first
    // step.
    void Start(TaskHandle& handle, Task task);
    TaskHandle Start(Task task);
    void After(TaskHandle& handle, Wait wait, std::function<void()> action);
    void After(Wait wait, std::function<void()> action); // After(Seconds(2), [this] { Hide(); })

    bool CanRunTasks() const { return _objectActive && !_destroyed; }

protected:
    Component() = default;

    virtual void OnCreate() {}      // at once, in its place in the tree, before the caller's Setup
    virtual void OnStart() {}       // once, before the first update
    virtual void OnFixedUpdate() {} // each fixed step, before the physics
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}      // after all updates, tasks and tweens; see LATE_ORDER
    virtual void OnSwitched(bool on) {} // it or its object was enabled or disabled
    virtual void OnDestroy() {}         // at the release point, parents first, while all handles still resolve

    // Late updates run in this order: 0 what the camera watches, 1 the camera, 2 what follows it.
    static constexpr int LATE_ORDER = 0;

private:
    friend class Scene;
    friend class SceneObject;
    friend class Renderer;
    friend class Painter;

    enum Hook : uint8_t { START = 1, FIXED_UPDATE = 2, UPDATE = 4, LATE_UPDATE = 8 };
    template<class T> struct HooksOf;

    void RefreshRuns(); // after a change of any flag below

    SceneObject* _object = nullptr;
    class Scene* _scene = nullptr;
    const char* _typeName = "";
    uint8_t _hooks = 0;
    uint8_t _lateOrder = 0;
    bool _draws = false; // is a Renderer: found in the tree without a cast
    bool _enabled = true;
    bool _objectActive = true; // the object and everything above it
    bool _runs = true;         // enabled, active and alive: gets its updates
};

// Which hooks T overrides, found at compile time: an empty hook costs nothing.
template<class T> struct Component::HooksOf : T {
    template<class Member> static constexpr bool Is = !std::is_same_v<Member, void (Component::*)()>;
    static constexpr uint8_t HOOKS =
        (Is<decltype(&HooksOf::OnStart)> ? START : 0) | (Is<decltype(&HooksOf::OnFixedUpdate)> ? FIXED_UPDATE : 0) |
        (Is<decltype(&HooksOf::OnUpdate)> ? UPDATE : 0) | (Is<decltype(&HooksOf::OnLateUpdate)> ? LATE_UPDATE : 0);
    static constexpr int ORDER = T::LATE_ORDER;
};

}
