#include "engine/component.h"

#include "engine/scene.h"

namespace tidewake {

void Component::Destroy() { _scene->MarkComponent(*this); }

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    RefreshRuns();
}

void Component::Start(TaskHandle& handle, Task task) { _scene->_tasks.Start(*this, std::move(task), handle); }

TaskHandle Component::Start(Task task) {
    TaskHandle handle;
    Start(handle, std::move(task));
    return handle;
}

static Task AfterCR(Wait wait, std::function<void()> action) {
    co_await wait;
    action();
}

void Component::After(TaskHandle& handle, Wait wait, std::function<void()> action) {
    Start(handle, AfterCR(wait, std::move(action)));
}

void Component::After(Wait wait, std::function<void()> action) { Start(AfterCR(wait, std::move(action))); }

void Component::RefreshRuns() {
    bool runs = _enabled && _objectActive && !_destroyed;
    if (runs == _runs) return;
    _runs = runs;
    if (!_destroyed) OnEnabledChanged(runs);
}

}
