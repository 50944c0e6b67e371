// Bodies, colliders and joints.

#include "engine/device/device_input.h"
#include "engine/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_world.h"
#include "engine/physics/rigidbody_picker.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene.h"

#include <gtest/gtest.h>

namespace tidewake {
namespace {

constexpr double STEP = 1 / 60.0;

struct PhysicsTest : testing::Test {
    PhysicsTest() { Game.Object().SetPosition({500, 0, 0}); }

    RigidBody& NewBody(Vec2 position, SceneObject* parent = nullptr) {
        SceneObject& object = (parent ? *parent : Game.Object()).NewChild("Body");
        object.SetPosition(position);
        return object.Add<RigidBody>();
    }
    void Run(float seconds) {
        for (int i = 0; i < std::lround(seconds / STEP); ++i) TestScene.RunFrame(STEP);
    }

    Scene TestScene;
    PhysicsWorld& Game = NewChild<PhysicsWorld>(TestScene.Root());
};

TEST_F(PhysicsTest, BodiesCollideUnlessTheirLayersIgnoreEachOther) {
    auto& floor = Game.Object().Add<EdgeCollider>();
    floor.Points = {{-10, -5}, {0, -5}, {0, -5}, {10, -5}};
    constexpr int FISH = 8;
    Game.IgnoreCollisions(FISH, FISH);

    std::vector<RigidBody*> bodies;
    for (int layer : {FISH, FISH, 0}) {
        auto& body = *bodies.emplace_back(&NewBody({0, 0}));
        body.Object().SetLayer(layer);
        body.Object().SetScale(2.f);
        body.Object().Add<CircleCollider>().Radius = 0.25f;
        body.FreezeRotation = true;
    }
    bodies[2]->Object().SetPosition({0.1f, 3, -7});
    bodies[2]->Continuous = true;
    Run(4);
    EXPECT_NEAR(bodies[0]->Object().Position().Y, -4.5f, 0.02f); // bodies 0 and 1 pass through each other
    EXPECT_NEAR(bodies[1]->Object().Position().Y, -4.5f, 0.02f);
    EXPECT_GT((bodies[2]->Object().Position() - bodies[0]->Object().Position()).XY().Length(), 0.9f);
    EXPECT_EQ(bodies[2]->Object().Position().Z, -7); // physics leaves the depth alone
    EXPECT_EQ(Game.BodyAt(bodies[2]->Object().WorldPosition().XY()), bodies[2]);

    // A body that isn't simulated stays where it is put. When it is simulated again, it falls from there.
    bodies[0]->Simulated = false;
    bodies[0]->Object().SetPosition({3, 0, 0});
    Run(1);
    EXPECT_EQ(bodies[0]->Object().Position(), Vec3(3, 0, 0));
    bodies[0]->Simulated = true;
    Run(0.5f);
    EXPECT_LT(bodies[0]->Object().Position().Y, -1);
}

TEST_F(PhysicsTest, DragAndForcesChangeTheSpeedByTheCorrectAmount) {
    Game.Gravity = {};
    auto& body = NewBody({0, 0});
    body.Mass = 0.5f;
    body.Drag = 3;
    body.Velocity = {6, 0};
    Run(float(2 * STEP)); // physics moves the body from the second frame on
    EXPECT_NEAR(body.Velocity.X, 6 / (1 + 3 / 60.f), 1e-4f);
    EXPECT_NEAR(body.Object().Position().X, body.Velocity.X / 60, 1e-4f);
    body.Drag = 0;
    body.Velocity = {};
    body.AddForce({0, 60});
    Run(float(2 * STEP));
    EXPECT_NEAR(body.Velocity.Y, 60 / 0.5f / 60, 1e-4f);

    LogCapture log;
    body.Velocity = {NAN, 0};
    Run(float(STEP));
    EXPECT_EQ(body.Velocity, Vec2());
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

// A rod on a moving boat holds a line, on which a hook and its swivel hang.
TEST_F(PhysicsTest, ALineHoldsTheHookUntilOneEndIsDestroyed) {
    SceneObject& boat = Game.Object().NewChild("Boat");
    auto& tip = NewBody({1, 2}, &boat);
    tip.Kinematic = true;
    auto& hook = NewBody({1, 2});
    auto& swivel = NewBody({1, 2}, &boat);
    hook.Mass = swivel.Mass = 0.5f;
    hook.Drag = swivel.Drag = 1;
    auto& hinge = swivel.Object().Add<HingeJoint>();
    hinge.Connect(&hook);
    auto& line = tip.Object().Add<DistanceJoint>();
    line.MaxOnly = true;
    line.Distance = 4;
    line.Connect(&swivel);

    auto distance = [&] { return (hook.Pose().Position - tip.Pose().Position).Length(); };
    Run(0.3f);
    EXPECT_LT(distance(), 1); // a line does not push
    Run(6);
    EXPECT_NEAR(distance(), 4, 0.05f);
    line.Distance = 2;
    for (int i = 0; i < 120; ++i) {
        boat.SetPosition(boat.Position() + Vec3(0.05f, 0, 0));
        Run(float(STEP));
    }
    EXPECT_NEAR(distance(), 2, 0.1f);
    EXPECT_GT(hook.Pose().Position.X, 5); // the boat has towed the hook
    EXPECT_NEAR((hook.Pose().Position - swivel.Pose().Position).Length(), 0, 0.05f);
    EXPECT_NEAR(swivel.Object().WorldPosition().X - 500, swivel.Pose().Position.X, 1e-3f);

    // The joint outlives the connected body, and can be connected again.
    swivel.Object().Destroy();
    Run(1);
    EXPECT_FALSE(line.Connected());
    EXPECT_GT(distance(), 5);
    hook.Object().SetPosition({8, 0, 0});
    line.Connect(&hook);
    line.Distance = 3;
    Run(6);
    EXPECT_NEAR(distance(), 3, 0.05f);
    boat.Destroy(); // also destroys the tip of the rod, which holds the line
    Run(1);
    EXPECT_LT(hook.Pose().Position.Y, -4);
}

// Depending on its speed, the tip of the rod moves ahead of the hook or falls behind it.
TEST_F(PhysicsTest, ASlackLineDoesNotChangeTheSpeedOfTheHook) {
    Game.Gravity = {};
    for (float speed : {-25, 0, 3, 12, 25}) {
        auto& tip = NewBody({0, 0});
        tip.Kinematic = true;
        auto& line = tip.Object().Add<DistanceJoint>();
        line.MaxOnly = true;
        line.Distance = 12;
        auto& hook = NewBody({0, 0});
        hook.Velocity = {6, 0};
        line.Connect(&hook);
        for (int i = 0; i < 12; ++i) {
            tip.Object().SetPosition(tip.Object().Position() + Vec3(speed * float(STEP), 0, 0));
            Run(float(STEP));
        }
        EXPECT_NEAR(hook.Velocity.X, 6, 1e-3f) << "The tip of the rod moves at " << speed;
    }
}

TEST_F(PhysicsTest, InterpolatesPositionsBetweenTwoSteps) {
    Game.Gravity = {};
    auto& body = NewBody({0, 0});
    body.Velocity = {6, 0}; // 0.1 per step
    Run(float(4 * STEP));
    float last = body.Object().Position().X;
    for (int i = 0; i < 20; ++i) {
        TestScene.RunFrame(STEP / 2);
        float x = body.Object().Position().X;
        if (i > 2) EXPECT_NEAR(x - last, 0.05f, 1e-3f) << "Frame " << i;
        last = x;
    }
}

TEST_F(PhysicsTest, TheMouseDragsABodyUntilItsButtonIsReleased) {
    Screen::Width = Screen::Height = 500;
    auto& camera = NewChild<Camera>(Game);
    RigidBody& ball = NewBody({0, 0});
    ball.GravityScale = 0;
    ball.Object().Add<CircleCollider>().Radius = 0.5f;
    NewChild<Rigidbody2DPicker>(Game).Setup(camera);
    auto drag = [&](float from, float to) {
        for (int i = 0; i <= 60; ++i) {
            DeviceInput::MoveMouse(camera.WorldToScreen({500 + Lerp(from, to, float(i) / 60), 0, 0}));
            DeviceInput::Advance();
            TestScene.RunFrame(STEP);
        }
    };
    drag(0, 0);
    DeviceInput::PressMouse(0, true);
    drag(0, 2);
    EXPECT_NEAR(ball.Pose().Position.X, 2, 0.3f);
    DeviceInput::PressMouse(0, false);
    drag(2, 2);
    ball.Velocity = {};
    drag(2, -3);
    EXPECT_GT(ball.Pose().Position.X, 1);
    DeviceInput::Reset();
}

}
}
