#include "fishing/fish/fish_trait.h"

#include "fishing/effects/special_fx_bank.h"
#include "gamedata/fish_database.h"

namespace tidewake {

const FishTrait& FishTrait::Of(const FishConfig& fish) {
    static const FishTrait PLAIN, SWELLS{.Swing = 0.5f, .Swell = {0.2f, 0.45f}, .Beat = {0.03f, 0.05f}, .Fins = 1.5f},
        SNAPS{.Swing = 0.7f, .Beat = {-0.06f, 0.12f}, .Fins = 2.5f, .Effect = &SpecialFXBank::SandFX},
        INKS{.Swing = 0.5f, .Period = 0.8f, .Beat = {0.14f, -0.14f}, .Effect = &SpecialFXBank::InkFX},
        FLIES{.Swing = 0.8f, .Fins = 3}, PADDLES{.Swing = 0.8f, .Period = 0.8f, .Fins = 1.8f},
        ROLLS{.Swing = 0.5f, .Fins = 1.5f, .Roll = 0.7f},
        PULSES{.Swing = 0.4f, .Period = 0.8f, .Beat = {0.16f, -0.16f}}, HEAVY{.Swing = 1.5f, .Period = 0.65f};
    static const std::pair<std::string_view, const FishTrait&> SPECIES[] = {
        {"fishPuffer", SWELLS},      {"fishBeachCrab", SNAPS},    {"fishRedLobster", SNAPS},
        {"fishArrowSquid", INKS},    {"fishOctopus", INKS},       {"fishFlyingFish", FLIES},
        {"fishSeaTurtle", PADDLES},  {"fishFanGuppy", ROLLS},     {"fishFlounder", ROLLS},
        {"fishFjordSerpent", ROLLS}, {"fishAngelfish", ROLLS},    {"fishButterflyfish", ROLLS},
        {"fishEagleRay", ROLLS},     {"fishPhoenixBetta", ROLLS}, {"fishRibbonEel", ROLLS},
        {"fishGulper", ROLLS},       {"fishStarfish", PULSES},    {"fishMoonJelly", PULSES},
        {"fishNautilus", PULSES},    {"fishDumbo", PULSES},       {"fishHammerhead", HEAVY},
        {"fishCod", HEAVY},          {"fishCatfish", HEAVY},      {"fishSturgeon", HEAVY},
        {"fishBlobfish", HEAVY},     {"fishOceanSunfish", HEAVY}, {"fishMoonWhale", HEAVY},
    };
    for (auto& [id, trait] : SPECIES)
        if (fish.Id.starts_with(id)) return trait; // applies to special variants, too
    return PLAIN;
}

}
