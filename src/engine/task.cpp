#include "engine/task.h"

#include "engine/component.h"
#include "engine/log.h"

#include <exception>

namespace tidewake {

namespace {

// TaskRun objects are reused but never freed, so that a TaskHandle can be used at any time, even after its scene is
// gone.
std::vector<TaskRun*>& FreeRuns() {
    static auto* runs = new std::vector<TaskRun*>;
    return *runs;
}

#if __has_feature(address_sanitizer)
constexpr size_t POOLED_SIZE = 0; // no pool, so that the sanitizer can check every coroutine frame
#else
constexpr size_t POOLED_SIZE = 1024;
#endif
constexpr size_t POOL_STEP = 64;
std::array<std::vector<void*>, POOLED_SIZE / POOL_STEP + 1>& FreeFrames() {
    static auto* frames = new std::array<std::vector<void*>, POOLED_SIZE / POOL_STEP + 1>;
    return *frames;
}
size_t SizeClass(size_t size) { return (size + POOL_STEP - 1) / POOL_STEP; }

}

void* TaskPromise::operator new(size_t size) {
    if (size > POOLED_SIZE) return ::operator new(size);
    auto& pool = FreeFrames()[SizeClass(size)];
    if (pool.empty()) return ::operator new(SizeClass(size) * POOL_STEP);
    void* frame = pool.back();
    pool.pop_back();
    return frame;
}

void TaskPromise::operator delete(void* frame, size_t size) {
    if (size > POOLED_SIZE)
        ::operator delete(frame);
    else
        FreeFrames()[SizeClass(size)].push_back(frame);
}

void TaskPromise::unhandled_exception() noexcept {
    try {
        throw;
    } catch (const std::exception& error) {
        LogError(std::string("A task ended by a failure: ") + error.what());
    } catch (...) {
        LogError("A task ended by an unknown failure");
    }
}

bool TaskHandle::IsRunning() const {
    if (!_run || _run->_generation != _generation || _run->_stopped) return false;
    return _run->_owner->CanRunTasks();
}

void TaskHandle::Stop() {
    if (!_run || _run->_generation != _generation) return;
    _run->_stopped = true;
    if (!_run->_onStack) _run->_runner->EndLevels(*_run, 0);
}

bool TaskRun::IsEnding() const {
    if (_stopped || !_owner->CanRunTasks()) return true;
    return std::any_of(_levels.begin(), _levels.end(),
                       [](const Level& level) { return level.Self && !level.Self->CanRunTasks(); });
}

void TaskRun::WaitFor(Wait wait) {
    const FrameTime& time = _runner->_time;
    _waiting = true;
    _holds = nullptr;
    _kind = wait.Until;
    _since = wait.Until == Wait::Kind::EndOfFrame ? _runner->_frameEnds : time.Frame;
    _until = wait.Until == Wait::Kind::Game   ? time.Game + wait.For
             : wait.Until == Wait::Kind::Real ? time.Real + wait.For
                                              : 0;
}

void TaskRun::WaitUntil(bool (*holds)(void*), void* condition) {
    WaitFor(NextFrame());
    _holds = holds;
    _condition = condition;
}

void TaskRun::Enter(Task task) {
    auto coroutine = task.Release();
    coroutine.promise().Run = this;
    _levels.push_back({coroutine, coroutine.promise().Self});
}

TaskRunner::~TaskRunner() {
    Walk([&](TaskRun& run) { EndLevels(run, 0); });
}

void TaskRunner::Start(Component& owner, Task task, TaskHandle& handle) {
    std::exchange(handle, {}).Stop(); // otherwise nothing could stop the old task any more
    if (!owner.CanRunTasks()) return; // the destructor of task frees the coroutine
    auto& free = FreeRuns();
    TaskRun* run = free.empty() ? new TaskRun : free.back();
    if (!free.empty()) free.pop_back();
    run->_owner = &owner;
    run->_runner = this;
    run->_stopped = run->_waiting = run->_nestedDone = false;
    run->Enter(std::move(task));
    _runs.push_back(run);
    handle._run = run;
    handle._generation = run->_generation;
    Resume(*run);
}

bool TaskRunner::IsDue(const TaskRun& run) const {
    if (_time.Frame <= run._since) return false;
    switch (run._kind) {
    case Wait::Kind::Frame: return !run._holds || run._holds(run._condition);
    case Wait::Kind::Game: return _time.Game >= run._until;
    case Wait::Kind::Real: return _time.Real >= run._until;
    case Wait::Kind::EndOfFrame: return false;
    }
    return false;
}

void TaskRunner::Step() {
    Walk([&](TaskRun& run) {
        if (run.IsEnding() || (run._kind != Wait::Kind::EndOfFrame && IsDue(run))) Resume(run);
    });
}

void TaskRunner::StepEndOfFrame() {
    ++_frameEnds;
    Walk([&](TaskRun& run) {
        if (run._kind == Wait::Kind::EndOfFrame && run._since < _frameEnds) Resume(run);
    });
}

void TaskRunner::EndLost() {
    Walk([&](TaskRun& run) {
        if (!run._stopped && !run._owner->CanRunTasks()) run._stopped = true;
        if (run._stopped)
            EndLevels(run, 0);
        else
            DropLostLevels(run);
    });
}

// Resumes a run until it waits or ends. Nested coroutines are resumed from this loop instead of from each other, so
// that the stack doesn't grow.
void TaskRunner::Resume(TaskRun& run) {
    run._onStack = true;
    run._waiting = false;
    while (DropLostLevels(run) && !run._waiting) {
        auto coroutine = run._levels.back().Coroutine;
        coroutine.resume();
        if (coroutine.done()) {
            EndLevels(run, run._levels.size() - 1);
            run._nestedDone = true;
        }
    }
    run._onStack = false;
}

// Ends the outermost coroutine whose component has been destroyed or deactivated, and everything that this coroutine
// awaits. A coroutine that awaits the ended one continues: its co_await returns false. Returns false if no coroutine is
// left.
bool TaskRunner::DropLostLevels(TaskRun& run) {
    if (run._stopped || !run._owner->CanRunTasks()) {
        EndLevels(run, 0);
        return false;
    }
    for (size_t i = 0; i < run._levels.size(); ++i)
        if (Component* self = run._levels[i].Self; self && !self->CanRunTasks()) {
            EndLevels(run, i);
            run._nestedDone = false;
            run._waiting = false;
            break;
        }
    return !run._levels.empty();
}

// Destroying a coroutine runs the destructors of its variables. They may start, stop or query any task, even the one
// that ends here.
void TaskRunner::EndLevels(TaskRun& run, size_t from) {
    if (from == 0 && !run._levels.empty()) ++run._generation;
    while (run._levels.size() > from) {
        auto coroutine = run._levels.back().Coroutine;
        run._levels.pop_back();
        coroutine.destroy();
    }
}

template<class Visit> void TaskRunner::Walk(Visit visit) {
    ++_walks;
    for (size_t i = 0, size = _runs.size(); i < size; ++i)
        if (!_runs[i]->_levels.empty() && !_runs[i]->_onStack) visit(*_runs[i]);
    if (--_walks) return;
    std::erase_if(_runs, [](TaskRun* run) {
        if (!run->_levels.empty() || run->_onStack) return false;
        FreeRuns().push_back(run);
        return true;
    });
}

}
