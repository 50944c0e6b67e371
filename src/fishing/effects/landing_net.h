// A landing net that stands in this player's boat during a fight, and shows how near the fish is: a golden ring on the
// net's hoop closes while the player reels in the fish, and opens again when the fish pulls out line. When the fish is
// almost there, the net shakes and shines.
#pragma once

#include "engine/component.h"

namespace tidewake {

class BoatEntity;
class GameCameraController;
class MeshRenderer;
class SpriteRenderer;

class LandingNet : public Component {
public:
    LandingNet& Setup(const GameCameraController& camera);
    void Show(const BoatEntity* boat); // call it every frame; null if this player doesn't fight a fish

private:
    void Measure(const BoatEntity& boat);
    void Place(const BoatEntity& boat);
    void ShapeRing();

    const GameCameraController* _camera = nullptr;
    SpriteRenderer *_net = nullptr, *_rays = nullptr;
    MeshRenderer* _ring = nullptr;
    float _fightsFor = 0; // seconds
    float _strength = 0;  // from 0 to 1, while the net appears
    float _farthest = 0;  // the fish's greatest distance in this fight, in world units
    float _nearness = 0;  // from 0 at the greatest distance to 1 at the surface below the rod's tip
};

}
