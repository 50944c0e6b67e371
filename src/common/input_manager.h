#pragma once

#include "common/input_handler.h"
#include "engine/scene_object.h"

namespace tidewake {

// Manages all input handlers. Of the enabled ones, only those with the highest priority are active, so that a layer on
// top blocks the input of all layers below it.
class InputManager {
public:
    InputHandler& CreateInputHandler(SceneObject& owner, int priority, bool enabled);
    void SetHandlerEnabled(InputHandler& handler, bool enabled);
    void RemoveInputHandler(InputHandler& handler); // other handlers stay as they are until the next RefreshHandlers
    void RefreshHandlers();
    bool IsBelowMouse() const;

    Rect Part{0, 0, 1, 1}; // the part of the screen that this client fills

private:
    struct HandlerEntry {
        InputHandler* Handler;
        int Priority;
        bool Enabled; // as set by its owner, even while a higher priority blocks it
    };
    std::vector<HandlerEntry> _entries;
};

}
