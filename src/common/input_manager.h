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
    void RemoveInputHandler(InputHandler& handler); // handlers below it stay blocked until the next RefreshHandlers
    void RefreshHandlers();
    bool IsBelowMouse() const;

    Rect Part{0, 0, 1, 1}; // the part of the screen that this game fills; development runs can show several games

private:
    struct HandlerEntry {
        InputHandler* Handler;
        int Priority;
        bool Enabled; // as set by the handler's owner, even while handlers with a higher priority block it
    };
    std::vector<HandlerEntry> _entries;
};

}
