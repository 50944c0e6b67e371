// Every particle effect of the sea and its menus, by name. Looks of kits are found by the name of the look; the first
// of their list is the default.
#pragma once

#include "engine/motion/particle_effect.h"

namespace tidewake {

// Several swarms that are one effect. It loops when the first one does.
struct FXTemplate {
    std::string Name;
    std::vector<std::shared_ptr<const ParticleEffect>> Layers;
};

struct SpecialFXBank {
    static const SpecialFXBank& Instance();

    // At sea
    FXTemplate WaterSplashFX, HookTeaseFX, FishFightFX, FishStunFX, ElectrocutionFX, LootCoinFountainGameFX;
    // In menus
    FXTemplate ChestToSlotFX, GearUpgradeFX, LootCoinFountainGUIFX, FireworkFX, PowerUpActivationFX, VIPChestFX,
        LevelUpStarFX, GoodsShineFX, FishUpgradeAvailableFX, LoadingPFX;
    std::vector<FXTemplate> ImpactFX;  // by strength
    std::vector<FXTemplate> LootBoxFX; // by rarity, common first
    std::vector<FXTemplate> StarPopFX; // by star

    // Looks of kits
    std::vector<FXTemplate> TrailsFX, HitsFX;
    struct Glow {
        std::string Name;
        Color Tint;
    };
    std::vector<Glow> Glows;

private:
    SpecialFXBank();
};

}
