// Resumable per-frame tasks: coroutines owned by a component.
//
//     Task Hud::BlinkCR() {
//         while (true) { Toggle(); co_await Seconds(0.5f); }
//     }
//     Start(_blink, BlinkCR());
//
// A task runs at once up to its first wait, then takes at most one step a frame (and one after drawing). It ends with
// the component that started it, and each coroutine also with the component whose member function it is.
#pragma once

#include "engine/frame_time.h"

namespace tidewake {

class Component;
class TaskRun;
class TaskRunner;
struct TaskPromise;

// A plain wait. Every wait but the end of the frame lasts at least until the next frame.
struct Wait {
    enum class Kind : uint8_t { Frame, EndOfFrame, Game, Real };
    Kind Until = Kind::Frame;
    float For = 0; // seconds
};

constexpr Wait NextFrame() { return {}; }
constexpr Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }              // after this frame's drawing
constexpr Wait Seconds(float seconds) { return {Wait::Kind::Game, seconds}; } // scaled game time
constexpr Wait RealSeconds(float seconds) { return {Wait::Kind::Real, seconds}; }

// co_await Until{[&] { return door.IsOpen(); }}: asked at once, then once a frame.
template<class Condition> struct Until {
    Condition Holds;
};
template<class Condition> Until(Condition) -> Until<Condition>;

// Names a started task. Reads as not running as soon as the task has ended, been stopped or lost its component.
class TaskHandle {
public:
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    void Stop(); // cleans up at once; a task that is on the call stack ends at its next co_await

private:
    friend class TaskRunner;
    TaskRun* _run = nullptr;
    uint32_t _generation = 0;
};

// What a coroutine returns: hand it to Start, or co_await it inside another one. co_await answers whether it came to
// its end; false means that its component was destroyed on the way.
class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise;

    Task(Task&& other) noexcept : _coroutine(std::exchange(other._coroutine, nullptr)) {}
    Task& operator=(Task&&) = delete;
    ~Task() {
        if (_coroutine) _coroutine.destroy();
    }

private:
    friend TaskPromise;
    friend TaskRun;
    explicit Task(std::coroutine_handle<TaskPromise> coroutine) : _coroutine(coroutine) {}
    std::coroutine_handle<TaskPromise> Release() { return std::exchange(_coroutine, nullptr); }

    std::coroutine_handle<TaskPromise> _coroutine;
};

// Tells how the current step of a run goes on; the awaiters below call it.
class TaskRun {
public:
    bool IsEnding() const; // the coroutine now running must not go on
    void WaitFor(Wait wait);
    void WaitUntil(bool (*holds)(void*), void* condition);
    void Enter(Task task); // runs a nested coroutine first
    bool NestedDone() const { return _nestedDone; }

private:
    friend TaskHandle;
    friend TaskRunner;

    struct Level {
        std::coroutine_handle<TaskPromise> Coroutine;
        Component* Self; // whose member function it is, if any
    };

    Component* _owner = nullptr;
    std::vector<Level> _levels; // innermost last
    TaskRunner* _runner = nullptr;
    uint32_t _generation = 0;
    bool _onStack = false;
    bool _stopped = false;
    bool _waiting = false;
    bool _nestedDone = false;
    Wait::Kind _kind = Wait::Kind::Frame;
    uint64_t _since = 0; // the frame, or the end of a frame, in which the wait began
    double _until = 0;   // on the clock that the kind names
    bool (*_holds)(void*) = nullptr;
    void* _condition = nullptr;
};

struct TaskPromise {
    TaskPromise() = default;

    // The first parameter of a member function's coroutine is its object.
    template<class Class, class... Args>
        requires std::derived_from<Class, Component>
    explicit TaskPromise(Class& self, Args&&...) : Self(const_cast<std::remove_const_t<Class>*>(&self)) {}

    Task get_return_object() { return Task(std::coroutine_handle<TaskPromise>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() noexcept; // logs; the coroutine counts as done

    struct WaitAwaiter {
        TaskRun& Run;
        Wait For;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<>) { Run.WaitFor(For); }
        void await_resume() const {}
    };

    template<class Condition> struct UntilAwaiter {
        TaskRun& Run;
        Condition Holds;
        bool await_ready() { return !Run.IsEnding() && Holds(); }
        void await_suspend(std::coroutine_handle<>) {
            Run.WaitUntil([](void* condition) { return bool((*static_cast<Condition*>(condition))()); }, &Holds);
        }
        void await_resume() const {}
    };

    struct TaskAwaiter {
        TaskRun& Run;
        Task Nested;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<>) { Run.Enter(std::move(Nested)); }
        bool await_resume() const { return Run.NestedDone(); }
    };

    struct HandleEnded {
        TaskHandle Other;
        bool operator()() const { return !Other.IsRunning(); }
    };

    WaitAwaiter await_transform(Wait wait) { return {*Run, wait}; }
    template<class Condition> UntilAwaiter<Condition> await_transform(Until<Condition> until) {
        return {*Run, std::move(until.Holds)};
    }
    UntilAwaiter<HandleEnded> await_transform(TaskHandle other) { return {*Run, {other}}; }
    TaskAwaiter await_transform(Task task) { return {*Run, std::move(task)}; }

    static void* operator new(size_t size); // frames are pooled
    static void operator delete(void* frame, size_t size);

    Component* Self = nullptr; // whose member function the coroutine is, if any
    TaskRun* Run = nullptr;
};

// All running tasks of one scene, stepped in the order of their start.
class TaskRunner {
public:
    explicit TaskRunner(const FrameTime& time) : _time(time) {}
    ~TaskRunner();

    void Start(Component& owner, Task task, TaskHandle& handle);
    void Step();           // once a frame, before the tweens
    void StepEndOfFrame(); // once a frame, after drawing
    void EndLost();        // ends at once what has lost its component

private:
    friend TaskHandle;
    friend TaskRun;

    bool IsDue(const TaskRun& run) const;
    void Resume(TaskRun& run);
    bool DropLostLevels(TaskRun& run); // false when nothing of the run is left
    void EndLevels(TaskRun& run, size_t from);
    template<class Visit> void Walk(Visit visit);

    const FrameTime& _time;
    std::vector<TaskRun*> _runs; // in the order of their start
    int _walks = 0;              // loops over _runs that are going on
    uint64_t _frameEnds = 0;     // ends of frames so far
};

}
