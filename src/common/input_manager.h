#pragma once

#include "common/input_handler.h"
#include "engine/scene_object.h"

namespace tidewake {

// Keeps every input handler. Of the enabled ones only those of the highest priority are active, so that a layer on top
// silences all below it.
class InputManager {
public:
    InputHandler& CreateInputHandler(SceneObject& owner, int priority, bool enabled);
    void SetHandlerEnabled(InputHandler& handler, bool enabled);
    void RemoveInputHandler(InputHandler& handler); // the others stay as they are until the next change
    void RefreshHandlers();
    bool IsBelowMouse() const;

    Rect Part{0, 0, 1, 1}; // of the screen

private:
    struct HandlerEntry {
        InputHandler* Handler;
        int Priority;
        bool Enabled; // what its owner wants
    };
    std::vector<HandlerEntry> _entries;
};

}
