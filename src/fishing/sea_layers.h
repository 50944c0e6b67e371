// Collision layers of the sea: hooks and fish collide with the floor and the walls, but not with each other.
#pragma once

#include "app/session/game_camera_controller.h"
#include "engine/physics/physics_world.h"

namespace tidewake {

struct SeaLayer {
    static constexpr int Ground = GameLayer::Gameplay, Fish = GameLayer::Fish, Hook = 2;

    static void Setup(PhysicsWorld& physics) {
        physics.IgnoreCollisions(Fish, Fish);
        physics.IgnoreCollisions(Fish, Hook);
        physics.IgnoreCollisions(Hook, Hook);
    }
};

}
