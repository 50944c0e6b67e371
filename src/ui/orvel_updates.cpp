#include "ui/orvel_updates.h"

#include "ui/orvel_renderer.h"
#include "ui/orvel_widget.h"

namespace tidewake {

OrvelUpdates& OrvelUpdates::Of(class Scene& scene) {
    if (auto* updates = scene.Root().Get<OrvelUpdates>()) return *updates;
    return scene.Root().Add<OrvelUpdates>();
}

void OrvelUpdates::Schedule(OrvelWidget& widget) {
    _waiting.push_back(widget);
    if (!_update) Start(_update, UpdateCR());
}

void OrvelUpdates::KeepInSight(SceneObject& replaced) {
    std::vector<SceneObject*> drawn;
    replaced.ForEachBelow<OrvelRenderer>(
        [&](OrvelRenderer& visual) {
            if (visual.IsVisible()) drawn.push_back(&visual.Object());
        },
        false);
    SceneObject& place = *replaced.Parent();
    for (SceneObject* object : drawn) {
        object->SetParent(place, true);
        object->SetSiblingIndex(replaced.SiblingIndex()); // takes the replaced object's place in the drawing order
        _replaced.emplace_back(*object);
    }
}

Task OrvelUpdates::UpdateCR() {
    while (!_waiting.empty() || !_replaced.empty()) {
        co_await EndOfFrame();
        for (auto& object : std::exchange(_replaced, {}))
            if (object.Live()) object->Destroy();
        std::vector<std::pair<int, OrvelWidget*>> widgets;
        for (auto& waiting : std::exchange(_waiting, {}))
            if (OrvelWidget* widget = waiting.Live()) {
                int depth = 0;
                for (OrvelWidget* above = widget->Parent(); above; above = above->Parent()) ++depth;
                widgets.emplace_back(depth, widget);
            }
        std::stable_sort(widgets.begin(), widgets.end(), [](auto& a, auto& b) { return a.first < b.first; });
        for (auto& [depth, widget] : widgets) {
            // A widget that has been switched off by now keeps its dirty flags. It is updated when it is switched on.
            if (widget->Object().IsActiveInScene()) widget->Update();
            widget->_willUpdate = false;
        }
    }
}

}
