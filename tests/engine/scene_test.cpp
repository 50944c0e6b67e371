// Tests when objects are created and destroyed, when event handlers run, and when tasks start and stop.

#include "engine/log.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

constexpr double STEP = 1 / 60.0;

// Collects what the components of a test report.
struct CallLog {
    std::string Text;
    std::string Take() { return std::exchange(Text, ""); }
};

class LoggingComponent : public Component {
public:
    LoggingComponent& Setup(CallLog& calls, std::string name) {
        _calls = &calls;
        _name = std::move(name);
        return *this;
    }
    void Write(const std::string& text) { _calls->Text += _name + text + " "; }
    void OnEvent() { Write(".heard"); }

protected:
    void OnStart() override { Write(".start"); }
    void OnUpdate() override { Write(".update"); }
    void OnDestroy() override { Write(Object().Parent()->Parent() ? ".destroy" : ".gone"); }

private:
    CallLog* _calls = nullptr;
    std::string _name;
};

TEST(SceneTest, DestroyedObjectsAreFreedWithTheirChildrenLaterInTheFrame) {
    CallLog calls;
    Scene scene;
    auto& parent = NewChild<LoggingComponent>(scene.Root()).Setup(calls, "parent");
    auto& child = NewChild<LoggingComponent>(parent).Setup(calls, "child");
    auto& saved = NewChild<LoggingComponent>(child).Setup(calls, "saved");
    Weak<LoggingComponent> handle = child;
    scene.RunFrame(STEP);
    EXPECT_EQ(calls.Take(), "parent.start child.start saved.start parent.update child.update saved.update ");

    parent.Object().Destroy();
    saved.Object().SetParent(scene.Root()); // too late: it is already marked as destroyed
    NewChild<LoggingComponent>(child).Setup(calls, "late");
    EXPECT_TRUE(handle);
    EXPECT_FALSE(handle.Live());
    scene.RunFrame(STEP);
    EXPECT_EQ(calls.Take(), "parent.gone child.destroy saved.gone late.destroy ");
    EXPECT_FALSE(handle);
    EXPECT_TRUE(scene.Root().Children().empty());
}

TEST(SceneTest, TheGameIsNotSlowerWithFewerFramesPerSecond) {
    const std::pair<double, double> RATES[] = {{60, 60}, {59, 59}, {45, 45}, {30, 30}, {15, 15}, {60, 42}};
    for (auto [even, odd] : RATES) { // frames per second of the even and the odd frames
        Scene scene;
        double time = 0;
        for (int i = 0; time < 10; ++i) {
            double step = 1 / (i % 2 ? odd : even);
            scene.RunFrame(step);
            time += step;
        }
        EXPECT_NEAR(scene.Time().Game, time, 0.2) << even << " and " << odd;
    }
}

TEST(SceneTest, SteadyFramesAlwaysRunTheSameNumberOfFixedSteps) {
    Scene scene;
    int fixedSteps = 0;
    Tracked counter;
    auto count = [&](float) { ++fixedSteps; };
    scene.PhysicsEvent.Join(counter, count);
    scene.RunFrame(2.47 * STEP); // a late frame
    for (double steps : {2.05, 1.95, 2.05, 1.95}) {
        fixedSteps = 0;
        scene.RunFrame(steps * STEP);
        EXPECT_EQ(fixedSteps, 2);
    }
}

TEST(SceneTest, AnEventInProgressIgnoresChangesToItsHandlers) {
    CallLog calls;
    Scene scene;
    Event<> event;
    auto& first = NewChild<LoggingComponent>(scene.Root()).Setup(calls, "1");
    auto& second = NewChild<LoggingComponent>(scene.Root()).Setup(calls, "2");
    auto& third = NewChild<LoggingComponent>(scene.Root()).Setup(calls, "3");
    bool once = true;
    event.Join(first, [&] {
        if (!std::exchange(once, false)) return;
        event.Leave(second, &LoggingComponent::OnEvent);
        event.Join(first, &LoggingComponent::OnEvent);
        third.Object().Destroy(); // marked as destroyed, but not released yet
        event.Raise();            // this nested raise already uses the changed list of handlers
        calls.Text += "| ";
    });
    event.Join(second, &LoggingComponent::OnEvent);
    event.Join(third, &LoggingComponent::OnEvent);
    event.Raise();
    EXPECT_EQ(calls.Take(), "3.heard 1.heard | 2.heard 3.heard ");
    scene.Release();
    calls.Take();
    event.Raise();
    EXPECT_EQ(calls.Take(), "1.heard ");
}

TEST(SceneTest, AnEventIgnoresEmptyHandlers) {
    CallLog calls;
    Scene scene;
    Event<int> event;
    auto& listener = NewChild<LoggingComponent>(scene.Root()).Setup(calls, "1");
    event.Join(listener, std::function<void(int)>());
    event.Join(listener, [&](int number) { calls.Text += std::to_string(number); });
    event.Raise(7);
    EXPECT_EQ(calls.Take(), "7");
}

class Worker : public Component {
public:
    CallLog* Notes = nullptr;
    TaskHandle Running;

    Task CountCR(std::string name) {
        struct CleanUp {
            CallLog* Notes;
            std::string Name;
            ~CleanUp() { Notes->Text += Name + ".end "; }
        } cleanUp{Notes, name};
        for (int i = 0;; ++i) {
            Notes->Text += name + std::to_string(i) + " ";
            co_await NextFrame();
        }
    }

    Task AwaitCR(Worker& other) {
        bool finished = co_await other.CountCR("other");
        Notes->Text += finished ? "finished " : "lost ";
        co_await Until{[] { return true; }};
        Notes->Text += "on ";
    }

    Task DestroySelfCR() {
        Destroy();
        Notes->Text += "still ";
        co_await Until{[] { return true; }}; // the task ends here, even though the condition is true
        Notes->Text += "never ";
    }

    Task WaitsCR() {
        co_await EndOfFrame();
        Notes->Text += "end1 ";
        co_await EndOfFrame();
        Notes->Text += "end2 ";
        co_await Seconds(0);
        Notes->Text += "next ";
        co_await Seconds(2.5f * float(STEP));
        Notes->Text += "seconds ";
    }
};

struct TaskTest : testing::Test {
    CallLog Notes;
    Scene TestScene;
    Worker& NewWorker() {
        auto& worker = NewChild<Worker>(TestScene.Root());
        worker.Notes = &Notes;
        return worker;
    }
};

TEST_F(TaskTest, DestroyingAComponentEndsItsCoroutines) {
    auto& starter = NewWorker();
    auto& other = NewWorker();
    auto handle = starter.Start(starter.AwaitCR(other));
    TestScene.RunFrame(STEP);
    other.Object().Destroy();
    EXPECT_TRUE(handle.IsRunning());
    TestScene.RunFrame(STEP);
    EXPECT_EQ(Notes.Take(), "other0 other1 other.end lost on ");
    EXPECT_FALSE(handle.IsRunning());

    handle = starter.Start(starter.CountCR("a"));
    starter.Destroy();
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_EQ(Notes.Take(), "a0 ");
    TestScene.RunFrame(STEP);
    EXPECT_EQ(Notes.Take(), "a.end ");

    auto& last = NewWorker();
    last.Start(last.DestroySelfCR());
    last.Start(last.CountCR("dead"));
    EXPECT_EQ(Notes.Take(), "still ");
}

TEST_F(TaskTest, DeactivatingAnObjectEndsItsTaskAndTheTaskHandleCanBeReused) {
    auto& worker = NewWorker();
    worker.Start(worker.Running, worker.CountCR("a"));
    worker.Object().SetActive(false);
    EXPECT_FALSE(worker.Running.IsRunning());
    EXPECT_EQ(Notes.Take(), "a0 a.end ");
    worker.Start(worker.Running, worker.CountCR("b"));
    EXPECT_FALSE(worker.Running.IsRunning());
    worker.Object().SetActive(true);
    TestScene.RunFrame(STEP);
    EXPECT_EQ(Notes.Take(), "");

    worker.Start(worker.Running, worker.CountCR("c"));
    TaskHandle old = worker.Running;
    worker.Start(worker.Running, worker.CountCR("d"));
    old.Stop(); // has no effect on the new task
    EXPECT_TRUE(worker.Running.IsRunning());
    TestScene.RunFrame(STEP);
    EXPECT_EQ(Notes.Take(), "c0 c.end d0 d1 ");
}

TEST_F(TaskTest, ACoroutineThatWaitsResumesInTheCorrectFrame) {
    auto& worker = NewWorker();
    worker.Start(worker.WaitsCR());
    std::string frames;
    for (int i = 0; i < 6; ++i) {
        TestScene.RunFrame(STEP);
        frames += Notes.Take() + "| ";
    }
    EXPECT_EQ(frames, "end1 | end2 | next | | | seconds | ");
}

TEST_F(TaskTest, APostedCallbackDoesNotRunIfItsComponentIsDestroyed) {
    auto& asker = NewWorker();
    auto& gone = NewWorker();
    Scene::Post(asker, [&] { Notes.Text += "answer "; });
    Scene::Post(gone, [&] { Notes.Text += "lost answer "; });
    gone.Destroy();
    EXPECT_EQ(Notes.Take(), "");
    TestScene.RunFrame(STEP);
    EXPECT_EQ(Notes.Take(), "answer ");
}

TEST(SceneTest, TheWorldPositionOfAnObjectIncludesThePositionRotationAndScaleOfItsParents) {
    Scene scene;
    SceneObject& boat = scene.Root().NewChild("Boat");
    boat.SetPosition({10, 0, 80});
    boat.SetRotation(90);
    boat.SetScale(2);
    SceneObject& seat = boat.NewChild("Seat");
    seat.SetPosition({1, 0, -0.1f});
    EXPECT_NEAR(seat.WorldPosition().X, 10, 1e-5);
    EXPECT_NEAR(seat.WorldPosition().Y, 2, 1e-5);
    EXPECT_NEAR(seat.WorldPosition().Z, 79.8, 1e-4);
    seat.SetParent(scene.Root(), true);
    EXPECT_NEAR(seat.Position().Y, 2, 1e-5);
    EXPECT_NEAR(seat.Rotation(), 90, 1e-3);
    EXPECT_NEAR(seat.Scale().X, 2, 1e-5);
    EXPECT_STREQ(TypeNameOf<Component>(), "Component");
}

}
}
