#include "common/input_manager.h"

#include "engine/device/device_input.h"
#include "engine/log.h"
#include "engine/render/screen.h"

namespace tidewake {

InputHandler& InputManager::CreateInputHandler(SceneObject& owner, int priority, bool enabled) {
    auto& handler = owner.Add<InputHandler>().Setup(this);
    _entries.push_back({&handler, priority, enabled});
    RefreshHandlers();
    return handler;
}

void InputManager::SetHandlerEnabled(InputHandler& handler, bool enabled) {
    auto entry = std::find_if(_entries.begin(), _entries.end(), [&](auto& e) { return e.Handler == &handler; });
    if (entry == _entries.end()) return LogWarning("Trying to set enabled status of an handler that is not registered");
    entry->Enabled = enabled;
    RefreshHandlers();
}

void InputManager::RemoveInputHandler(InputHandler& handler) {
    auto entry = std::find_if(_entries.begin(), _entries.end(), [&](auto& e) { return e.Handler == &handler; });
    if (entry == _entries.end()) return LogWarning("Trying to remove input handler that is not registered");
    _entries.erase(entry);
}

// A development run can show several games, one above the other. A game that fills the whole screen always counts as
// under the mouse, even if the mouse is outside the window.
bool InputManager::IsBelowMouse() const {
    float y = DeviceInput::MousePosition().Y / float(Screen::Height);
    return Part.Height == 1 || (y >= Part.Y && y < Part.Y + Part.Height);
}

void InputManager::RefreshHandlers() {
    int top = -1;
    for (auto& entry : _entries)
        if (entry.Enabled) top = std::max(top, entry.Priority);
    for (auto& entry : _entries)
        static_cast<Component&>(*entry.Handler).SetEnabled(entry.Enabled && entry.Priority == top);
}

}
