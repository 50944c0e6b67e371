// Plays the visual effects of fishing, such as splashes, bubbles, stars and coins, for all players' boats and fish.
#pragma once

#include "fishing/effects/particle_player.h"

namespace tidewake {

class BoatEntity;
class BubbleFXManager;
class Entity;
class EntityMessage;
class FishEntity;
class GameCameraController;
struct EntityEvents;
struct SpecialFXBank;

class GameSpecialFXManager : public Component {
public:
    GameSpecialFXManager& Setup(const SpecialFXBank& bank, GameCameraController& cameraController,
                                EntityEvents& entityEvents);
    void HideFishFightFX(FishEntity& fish) { StopFishFightFX(fish); } // call it before the fish is photographed

private:
    void OnEntityMessage(const EntityMessage& message);
    ParticlePrefab* PlayParticleFX(const FXTemplate& effect, Vec3 position); // does nothing outside the camera's view
    void PlayFishFightFX(FishEntity& fish);
    void PlayBehind(FishEntity& fish, const FXTemplate& effect);
    void StopFishFightFX(FishEntity& fish);
    void PlayFishCatchedCoinShowerFX(BoatEntity& boat, int count);
    Task PostSplashBubblesCR(Weak<Entity> entity, int count);
    Task FishFightBubbleCR(Weak<FishEntity> fish);

    const SpecialFXBank* _bank = nullptr;
    GameCameraController* _cameraController = nullptr;
    ParticlePlayer* _particlePlayer = nullptr;
    BubbleFXManager* _bubbleManager = nullptr;
    struct Fight {
        Weak<ParticlePrefab> Effect; // attached to the fish, and destroyed with it
        TaskHandle Bubbles;
    };
    std::map<uint32_t, Fight> _fights; // by entity id of the fish
};

}
