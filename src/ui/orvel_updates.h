#pragma once

#include "engine/component.h"

namespace tidewake {

class OrvelWidget;

// Brings changed widgets up to date at the end of a frame, parents first, so that none is laid out twice. What changes
// meanwhile waits for the next frame's end.
class OrvelUpdates : public Component {
public:
    static OrvelUpdates& Of(class Scene& scene);
    void Schedule(OrvelWidget& widget);

    // What others are about to replace is drawn until they have their places, or a gap would flash up.
    void KeepInSight(SceneObject& replaced);

private:
    Task UpdateCR();

    std::vector<Weak<OrvelWidget>> _waiting;
    std::vector<Weak<SceneObject>> _replaced;
    TaskHandle _update;
};

}
