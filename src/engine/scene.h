// One tree of objects and the order of a frame.
#pragma once

#include "engine/event.h"
#include "engine/scene_object.h"

namespace tidewake {

class TweenRunner;

class Scene {
public:
    Scene();
    ~Scene(); // destroys everything below the root and runs a release point

    static Scene& Current(); // the youngest scene: where objects go that are made before they have a parent

    SceneObject& Root() const { return *_root; }
    const FrameTime& Time() const { return _time; }
    void SetTimeScale(float scale) { _time.Scale = scale; }
    void SetFixedStep(float seconds) { _time.FixedStep = seconds; }
    TweenRunner& Tweens() const { return *_tweens; }

    // Runs one whole frame: input, at most one fixed step with physics, starts and updates, answers from outside and
    // tasks, tweens, late updates, release point, drawing, end-of-frame tasks, release point, present.
    void RunFrame(double realStep);

    // The engine's own parts plug into the frame here.
    Event<> InputEvent;
    Event<float> PhysicsEvent; // the fixed step, after all fixed updates
    Event<float> TweensEvent;  // the step of game time
    Event<> DrawEvent;         // not while the window is minimised
    Event<> PresentEvent;

    // The application was sent away or came back; raised between frames. Frames go on, without drawing.
    Event<> PauseEvent, ResumeEvent;
    void SetPaused(bool paused);
    bool IsPaused() const { return _paused; }

    // Hands an answer from outside to the main thread: it runs in the next frame, before the tasks, and is dropped when
    // the asker is destroyed. May be called from any thread.
    static void Post(Weak<Component> asker, std::function<void()> answer);

    // Frees what was destroyed since the last time. Only a scene that runs no frames calls it itself.
    void Release();

private:
    friend class SceneObject;
    friend class Component;

    void Adopt(Component& component);
    void MarkComponent(Component& component);
    void StartNew();
    void RunAnswers();
    template<class Visit> static void ForRunning(const std::vector<Component*>& components, Visit visit);

    FrameTime _time;
    TaskRunner _tasks{_time};
    double _untilFixedStep = 0; // game time that no fixed step has used yet
    bool _paused = false;

    std::unique_ptr<TweenRunner> _tweens;

    std::vector<Component*> _waitingForStart;
    std::vector<Component*> _fixedUpdates, _updates;
    std::array<std::vector<Component*>, 3> _lateUpdates;

    std::vector<SceneObject*> _destroyedObjects; // since the last release point, parents first
    std::vector<Component*> _destroyedComponents;
    bool _releasing = false;

    std::unique_ptr<SceneObject> _root;
};

}
