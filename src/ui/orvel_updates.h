#pragma once

#include "engine/component.h"

namespace tidewake {

class OrvelWidget;

// Updates changed widgets at the end of the frame, parents first, so that none is laid out twice. Whatever changes
// during these updates is updated at the end of the next frame.
class OrvelUpdates : public Component {
public:
    static OrvelUpdates& Of(class Scene& scene);
    void Schedule(OrvelWidget& widget);

    // Keeps drawing an object that is being replaced until its replacement is laid out, so that no gap flashes up.
    void KeepInSight(SceneObject& replaced);

private:
    Task UpdateCR();

    std::vector<Weak<OrvelWidget>> _waiting;
    std::vector<Weak<SceneObject>> _replaced;
    TaskHandle _update;
};

}
