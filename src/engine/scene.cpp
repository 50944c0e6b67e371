#include "engine/scene.h"

#include "engine/clock.h"
#include "engine/motion/tween_runner.h"

#include <mutex>

namespace tidewake {

namespace {

constexpr double LONGEST_SEEN = 0.1; // maximum number of seconds that one frame adds to FrameTime::Seen
// Maximum number of fixed steps per frame. Below 15 frames per second, the game runs in slow motion.
constexpr double MOST_STEPS = 4;

struct Answer {
    Weak<Component> Asker;
    std::function<void()> Give;
};

std::mutex answersMutex;
std::vector<Answer>& WaitingAnswers() {
    static auto* answers = new std::vector<Answer>;
    return *answers;
}

}

static std::vector<Scene*> scenes;

Scene::Scene() : _tweens(new TweenRunner(_time)), _root(new SceneObject(*this, "Scene")) {
    scenes.push_back(this);
    _time.Real = Clock::Seconds();
    TweensEvent.Join(*_tweens, &TweenRunner::Step);
}

Scene::~Scene() {
    _root->Destroy();
    Release();
    std::erase(scenes, this);
}

Scene& Scene::Current() { return *scenes.back(); }

void Scene::SetPaused(bool paused) {
    if (_paused == paused) return;
    _paused = paused;
    (paused ? PauseEvent : ResumeEvent).Raise();
}

void Scene::RunFrame(double realStep) {
    ++_time.Frame;
    _time.Real += realStep;
    _time.SeenStep = float(std::min(realStep, LONGEST_SEEN));
    _time.Seen += double(_time.SeenStep);
    double step = GameSteps(realStep / _time.FixedStep) * _time.FixedStep;
    _time.UnscaledGame += step;
    _time.Step = float(step * _time.Scale);
    _time.Game += step * _time.Scale;

    InputEvent.Raise();

    _sinceFixedStep += _time.Step;
    _time.FixedStepsLeft = int(_sinceFixedStep / _time.FixedStep + 0.001);
    while (_time.FixedStepsLeft > 0) {
        --_time.FixedStepsLeft;
        _sinceFixedStep = std::max(0.0, _sinceFixedStep - _time.FixedStep);
        ForRunning(_fixedUpdates, [](Component& component) { component.OnFixedUpdate(); });
        PhysicsEvent.Raise(_time.FixedStep);
    }
    _time.FixedShare = _time.Step < _time.FixedStep ? float(_sinceFixedStep / _time.FixedStep) : 1;

    StartNew();
    ForRunning(_updates, [](Component& component) { component.OnUpdate(); });
    RunAnswers();
    _tasks.Step();
    TweensEvent.Raise(_time.Step);
    StartNew(); // gives new components a late update before they are drawn for the first time
    for (auto& components : _lateUpdates)
        ForRunning(components, [](Component& component) { component.OnLateUpdate(); });
    StartNew();
    _tweens->ShowNew();
    Release();

    if (!_paused) DrawEvent.Raise();
    _tasks.StepEndOfFrame();
    Release();
    if (!_paused) PresentEvent.Raise();
}

// Turns the real time of a frame into game time, both in fixed steps. Except in very short frames, the game advances by
// whole steps, so that moving objects are drawn exactly where the physics has put them.
double Scene::GameSteps(double realSteps) {
    if (realSteps < 0.9) return realSteps;
    // Small deviations don't count, so that steady frames always run the same number of steps.
    double steps = std::round(realSteps);
    if (std::abs(realSteps - steps) > 0.1) {
        steps = std::round(realSteps + _owedSteps);
        _owedSteps += realSteps - steps;
    }
    return std::min(steps, MOST_STEPS);
}

void Scene::Post(Weak<Component> asker, std::function<void()> answer) {
    std::lock_guard lock(answersMutex);
    WaitingAnswers().push_back({asker, std::move(answer)});
}

void Scene::RunAnswers() {
    std::vector<Answer> answers;
    {
        std::lock_guard lock(answersMutex);
        answers.swap(WaitingAnswers());
    }
    for (Answer& answer : answers)
        if (answer.Asker.Live()) answer.Give();
}

void Scene::Adopt(Component& component) {
    if (component._hooks) _waitingForStart.push_back(&component);
}

// Calls OnStart on new components, which get updates from then on. Disabled components wait until they are enabled.
void Scene::StartNew() {
    size_t kept = 0;
    for (size_t i = 0; i < _waitingForStart.size(); ++i) { // OnStart may add components
        Component* component = _waitingForStart[i];
        if (!component->_runs) {
            if (!component->_destroyed) _waitingForStart[kept++] = component;
            continue;
        }
        if (component->_hooks & Component::FIXED_UPDATE) _fixedUpdates.push_back(component);
        if (component->_hooks & Component::UPDATE) _updates.push_back(component);
        if (component->_hooks & Component::LATE_UPDATE) _lateUpdates[component->_lateOrder].push_back(component);
        if (component->_hooks & Component::START) component->OnStart();
    }
    _waitingForStart.resize(kept);
}

template<class Visit> void Scene::ForRunning(const std::vector<Component*>& components, Visit visit) {
    for (size_t i = 0, size = components.size(); i < size; ++i)
        if (components[i]->_runs) visit(*components[i]);
}

void Scene::MarkComponent(Component& component) {
    if (component._destroyed) return;
    component._destroyed = true;
    component.RefreshRuns();
    _destroyedComponents.push_back(&component);
}

void Scene::Release() {
    if (_releasing || (_destroyedObjects.empty() && _destroyedComponents.empty())) return;
    _releasing = true;

    // OnDestroy, and the tasks that end here, may destroy more objects. Those are then released here as well.
    _tasks.EndLost();
    for (size_t i = 0; i < _destroyedComponents.size(); ++i) {
        _destroyedComponents[i]->OnDestroy();
        if (i + 1 == _destroyedComponents.size()) _tasks.EndLost();
    }

    for (Component* component : _destroyedComponents) component->ForgetHandles();
    for (SceneObject* object : _destroyedObjects) object->ForgetHandles();
    auto gone = [](const Component* component) { return component->_destroyed; };
    std::erase_if(_waitingForStart, gone);
    std::erase_if(_fixedUpdates, gone);
    std::erase_if(_updates, gone);
    for (auto& components : _lateUpdates) std::erase_if(components, gone);

    // Move everything out of the tree first. The destructors run at the end of this function, when nothing in the tree
    // refers to the destroyed objects any more.
    std::vector<std::unique_ptr<SceneObject>> objects;
    std::vector<std::unique_ptr<Component>> components;
    std::vector<SceneObject*> tops;
    for (SceneObject* object : _destroyedObjects)
        if (object->_parent && !object->_parent->_destroyed) tops.push_back(object);
    for (SceneObject* object : tops) {
        auto& siblings = object->_parent->_children;
        auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& child) { return child.get() == object; });
        objects.push_back(std::move(*place));
        siblings.erase(place);
    }
    for (Component* component : _destroyedComponents)
        if (SceneObject& object = component->Object(); !object._destroyed) {
            auto place = std::find_if(object._components.begin(), object._components.end(),
                                      [&](auto& other) { return other.get() == component; });
            components.push_back(std::move(*place));
            object._components.erase(place);
        }
    _destroyedObjects.clear();
    _destroyedComponents.clear();
    _releasing = false;
}

}
