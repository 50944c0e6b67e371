// The particle effects of fishing and of the menus. The cosmetic effects of gear are found by name. If no effect has
// the name, the first one in the list is used.
#pragma once

#include "engine/motion/particle_effect.h"

namespace tidewake {

// An effect made of several particle systems. It loops if the first particle system does.
struct FXTemplate {
    std::string Name;
    std::vector<std::shared_ptr<const ParticleEffect>> Layers;
};

struct SpecialFXBank {
    static const SpecialFXBank& Instance();

    // At sea
    FXTemplate WaterSplashFX, LineSprayFX, LineSnapFX, FishWakeFX, HookTeaseFX, FishFightFX, FishStunFX, GreatFishFX,
        ElectrocutionFX, LootCoinFountainGameFX;
    FXTemplate SandFX, InkFX;          // around a fish that pulls, see FishTrait
    std::vector<FXTemplate> ElementFX; // around a special fish that pulls, by element
    std::vector<FXTemplate> BiteFX;    // behind a fish that bites this player's hook, by rarity
    FXTemplate LineRippleFX;           // on the water around a line that waits for a bite
    FXTemplate BiteAlertFX;            // above the fisher whose hook the fish has bitten

    // In menus
    FXTemplate ChestToSlotFX, GearUpgradeFX, LootCoinFountainGUIFX, FireworkFX, PowerUpActivationFX, VIPChestFX,
        ChestReadyFX, ChestHaloFX, ChestShineFX, LevelUpStarFX, GoodsShineFX, FishUpgradeAvailableFX, LoadingPFX;
    // The light behind a chest until it opens, and the burst when it opens. Both are found by the chest's ID, and both
    // lists have the same order.
    std::vector<FXTemplate> ChestDropFX, ChestOpenFX;
    std::vector<FXTemplate> ImpactFX;  // by strength, weakest first
    std::vector<FXTemplate> LootBoxFX; // by rarity, common first
    std::vector<FXTemplate> CatchFX;   // behind the photo of a catch, by rarity
    std::vector<FXTemplate> StarPopFX; // by the star's number, from 0

    // Cosmetic effects of gear: trails behind hooks, critical hits, and glowing gear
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
