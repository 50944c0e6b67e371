// Tasks that run over several frames: coroutines owned by a component.
//
//     Task Hud::BlinkCR() {
//         while (true) { Toggle(); co_await Seconds(0.5f); }
//     }
//     Start(_blink, BlinkCR());
//
// A task runs immediately up to its first wait. Then it takes at most one step per frame, and one more after drawing.
// It ends when the component that started it is destroyed or its object is deactivated. A coroutine that is a member
// function of another component ends with that component, too.
#pragma once

#include "engine/frame_time.h"

namespace tidewake {

class Component;
class TaskRun;
class TaskRunner;
struct TaskPromise;

// Waits for a frame or for some time. All waits except EndOfFrame last at least until the next frame.
struct Wait {
    enum class Kind : uint8_t { Frame, EndOfFrame, Game, Real };
    Kind Until = Kind::Frame;
    float For = 0; // seconds
};

constexpr Wait NextFrame() { return {}; }
constexpr Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }              // after this frame's drawing
constexpr Wait Seconds(float seconds) { return {Wait::Kind::Game, seconds}; } // scaled game time
constexpr Wait RealSeconds(float seconds) { return {Wait::Kind::Real, seconds}; }

// co_await Until{[&] { return door.IsOpen(); }}: checks immediately, then once per frame.
template<class Condition> struct Until {
    Condition Holds;
};
template<class Condition> Until(Condition) -> Until<Condition>;

// Refers to a started task. IsRunning returns false once the task has ended, was stopped or has lost its component.
class TaskHandle {
public:
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    void Stop(); // ends the task immediately or, if it is running right now, at its next co_await

private:
    friend class TaskRunner;
    TaskRun* _run = nullptr;
    uint32_t _generation = 0;
};

// What a coroutine returns. Pass it to Start, or co_await it in another coroutine. That co_await returns true if the
// task ran to its end, and false if its component was destroyed or deactivated first.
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

// A started task with its coroutines. The awaiters below tell it what to wait for.
class TaskRun {
public:
    bool IsEnding() const; // true if the current coroutine must not continue
    void WaitFor(Wait wait);
    void WaitUntil(bool (*holds)(void*), void* condition);
    void Enter(Task task); // runs another coroutine before the current one continues
    bool NestedDone() const { return _nestedDone; }

private:
    friend TaskHandle;
    friend TaskRunner;

    struct Level {
        std::coroutine_handle<TaskPromise> Coroutine;
        Component* Self; // the component, if the coroutine is a member function of one; otherwise null
    };

    Component* _owner = nullptr;
    std::vector<Level> _levels; // each level awaits the next one
    TaskRunner* _runner = nullptr;
    uint32_t _generation = 0;
    bool _onStack = false;
    bool _stopped = false;
    bool _waiting = false;
    bool _nestedDone = false;
    Wait::Kind _kind = Wait::Kind::Frame;
    uint64_t _since = 0; // when the wait began: a frame number or, for EndOfFrame, the value of _frameEnds
    double _until = 0;   // when the wait ends, on the clock that _kind names
    bool (*_holds)(void*) = nullptr;
    void* _condition = nullptr;
};

struct TaskPromise {
    TaskPromise() = default;

    // If the coroutine is a member function, the compiler passes its object as the first argument.
    template<class Class, class... Args>
        requires std::derived_from<Class, Component>
    explicit TaskPromise(Class& self, Args&&...) : Self(const_cast<std::remove_const_t<Class>*>(&self)) {}

    Task get_return_object() { return Task(std::coroutine_handle<TaskPromise>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() noexcept; // logs the exception; the coroutine counts as finished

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

    static void* operator new(size_t size); // takes coroutine frames from a pool
    static void operator delete(void* frame, size_t size);

    Component* Self = nullptr; // the component, if the coroutine is a member function of one; otherwise null
    TaskRun* Run = nullptr;
};

// Runs all tasks of one scene, in the order in which they were started.
class TaskRunner {
public:
    explicit TaskRunner(const FrameTime& time) : _time(time) {}
    ~TaskRunner();

    void Start(Component& owner, Task task, TaskHandle& handle);
    void Step();           // once a frame, before the tweens
    void StepEndOfFrame(); // once a frame, after drawing
    void EndLost();        // ends tasks and coroutines whose component was destroyed or deactivated

private:
    friend TaskHandle;
    friend TaskRun;

    bool IsDue(const TaskRun& run) const;
    void Resume(TaskRun& run);
    bool DropLostLevels(TaskRun& run); // ends coroutines whose component is gone; false if none is left
    void EndLevels(TaskRun& run, size_t from);
    template<class Visit> void Walk(Visit visit);

    const FrameTime& _time;
    std::vector<TaskRun*> _runs; // in the order of their start
    int _walks = 0;              // number of loops that are going through _runs now
    uint64_t _frameEnds = 0;     // calls of StepEndOfFrame so far
};

}
