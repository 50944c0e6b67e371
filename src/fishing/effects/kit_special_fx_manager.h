// Shows the cosmetic effects of gear: trails behind hooks, particles for critical hits on fish, and glowing gear.
#pragma once

#include "engine/component.h"
#include "fishing/effects/special_fx_bank.h"

namespace tidewake {

class BoatEntity;
class Entity;
class EntityMessage;
class KitManager;
class ParticlePlayer;
class SpriteRenderer;
enum class CosmeticKind : uint8_t;
enum class GoodsType : uint8_t;
struct Effect;
struct EntityEvents;

class KitSpecialFXManager : public Component {
public:
    KitSpecialFXManager& Setup(const SpecialFXBank& bank, EntityEvents& entityEvents, KitManager& kitManager);

private:
    // Returns the effect of this kind from the player's equipped gear. Null if there is none, or if its level is 0.
    const Effect* GetCosmeticEffect(uint64_t clientID, CosmeticKind kind) const;
    void OnEntitySpawned(Entity& entity);
    void OnVisualReady(BoatEntity& boat, GoodsType gearType, SpriteRenderer& sprite);
    void OnEntityMessage(const EntityMessage& message);

    const SpecialFXBank* _bank = nullptr;
    KitManager* _kitManager = nullptr;
    ParticlePlayer* _particlePlayer = nullptr;
};

}
