// A tree of objects that is updated and drawn frame by frame.
#pragma once

#include "engine/event.h"
#include "engine/scene_object.h"

namespace tidewake {

class TweenRunner;

class Scene {
public:
    Scene();
    ~Scene(); // destroys and releases all its objects

    static Scene& Current(); // the newest scene; new objects are put below its root until they get another parent

    SceneObject& Root() const { return *_root; }
    const FrameTime& Time() const { return _time; }
    void SetTimeScale(float scale) { _time.Scale = scale; }
    TweenRunner& Tweens() const { return *_tweens; }

    // Runs one frame in this order: input, fixed steps with physics, OnStart of new components, updates, answers from
    // other threads, tasks, tweens, late updates, release point, drawing, end-of-frame tasks, release point, and
    // display of the finished picture. At a release point, everything that has been destroyed is freed.
    void RunFrame(double realStep);

    // The other parts of the engine join these events to take part in each frame.
    Event<> InputEvent;
    Event<float> PhysicsEvent; // raised after all fixed updates, with the length of the step in seconds
    Event<float> TweensEvent;  // raised after the tasks, with the game time of the frame in seconds
    Event<> DrawEvent;         // not raised while the application is paused
    Event<> PresentEvent;

    // Raised between frames when the application goes into the background or is minimised, and when it comes back.
    // While it is paused, frames continue without drawing.
    Event<> PauseEvent, ResumeEvent;
    void SetPaused(bool paused);
    bool IsPaused() const { return _paused; }

    // Runs `answer` on the main thread, before the next step of the tasks. The asker is the component that waits for
    // the answer: if it has been destroyed by then, the answer is dropped. May be called from any thread.
    static void Post(Weak<Component> asker, std::function<void()> answer);

    // Frees everything that has been destroyed since the last call. RunFrame does this by itself; call it only for a
    // scene that runs no frames.
    void Release();

private:
    friend class SceneObject;
    friend class Component;

    double GameSteps(double realSteps);
    void Adopt(Component& component);
    void MarkComponent(Component& component);
    void StartNew();
    void RunAnswers();
    template<class Visit> static void ForRunning(const std::vector<Component*>& components, Visit visit);

    FrameTime _time;
    TaskRunner _tasks{_time};
    double _sinceFixedStep = 0; // seconds of game time not yet used by a fixed step
    double _owedSteps = 0;      // how many fixed steps the game is behind because of slow frames; negative if ahead
    bool _paused = false;

    std::unique_ptr<TweenRunner> _tweens;

    std::vector<Component*> _waitingForStart;
    std::vector<Component*> _fixedUpdates, _updates;
    std::array<std::vector<Component*>, 3> _lateUpdates;

    std::vector<SceneObject*> _destroyedObjects; // not released yet, in the order in which they were destroyed
    std::vector<Component*> _destroyedComponents;
    bool _releasing = false;

    std::unique_ptr<SceneObject> _root;
};

}
