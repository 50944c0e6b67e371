#include "benchmarks/bench.h"
#include "engine/scene.h"

namespace tidewake {
namespace {

class Sleeper : public Component {
public:
    Task SleepCR() {
        while (true) co_await NextFrame();
    }
    void Hear() { ++Heard; }
    int Heard = 0;
};

// The time per task in a frame that only runs tasks.
const Bench RESUME("engine/task-resume-ns", "ns", [] {
    constexpr int TASKS = 5000;
    Scene scene;
    auto& sleeper = NewChild<Sleeper>(scene.Root());
    for (int i = 0; i < TASKS; ++i) sleeper.Start(sleeper.SleepCR());
    return SecondsOf([&] { scene.RunFrame(1 / 60.0); }) / TASKS * 1e9;
});

// The time to raise an event with three handlers.
const Bench RAISE("engine/event-raise-ns", "ns", [] {
    Scene scene;
    Event<> event;
    for (int i = 0; i < 3; ++i) event.Join(NewChild<Sleeper>(scene.Root()), &Sleeper::Hear);
    return SecondsOf([&] { event.Raise(); }) * 1e9;
});

}
}
