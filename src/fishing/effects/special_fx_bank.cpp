#include "fishing/effects/special_fx_bank.h"

namespace tidewake {

namespace {

using Swarm = ParticleEffect;
using Keys = Curve;

constexpr Color GOLD = {1, 0.82f, 0.29f, 1}, RED = {1, 0.36f, 0.42f, 1};
const Keys FADES{{0, 1}, {0.6f, 1}, {1, 0}}, POPS{{0, 0.3f}, {0.15f, 1}, {0.7f, 1}, {1, 0}}, GROWS{{0, 0.2f}, {1, 1}};

FXTemplate Make(std::string name, std::vector<Swarm> swarms) {
    FXTemplate made{std::move(name), {}};
    for (Swarm& swarm : swarms) made.Layers.push_back(std::make_shared<const Swarm>(std::move(swarm)));
    return made;
}

// A ring that widens and fades
Swarm Shock(float size, Color color, float life = 0.35f) {
    return {.Duration = life,
            .Bursts = {{0, 1}},
            .Life = life,
            .Speed = 0,
            .Size = size,
            .Pictures = {"Particles/ring"},
            .Colors = {color},
            .SizeOverLife = GROWS,
            .AlphaOverLife = FADES};
}

// A single picture that appears behind the thing it highlights, grows and fades
Swarm Flash(const char* picture, float size, Color color, float life, float spin = 0) {
    Swarm flash = Shock(size, color, life);
    flash.Rotation = {0, 360};
    flash.Spin = spin;
    flash.Pictures = {picture};
    flash.SizeOverLife = Keys{{0, 0.2f}, {0.2f, 1}, {1, 1.1f}};
    return flash;
}

// A permanent light. Once a minute, a new picture fades in while the old one fades out. Rays have to turn by whole gaps
// between them (30 degrees) in this time, because otherwise the rays of both pictures cross.
constexpr float RAYS_SPIN = 10;
Swarm Shine(float size, Color color) {
    constexpr float MINUTE = 60, FADE = 1; // seconds
    constexpr float SHARE = FADE / (MINUTE + FADE);
    return {.Duration = MINUTE,
            .Loop = true,
            .Bursts = {{0, 1}},
            .Life = MINUTE + FADE,
            .Speed = 0,
            .Size = size,
            .Pictures = {"Particles/glow"},
            .Colors = {color},
            .AlphaOverLife = Keys{{0, 0}, {SHARE, 1}, {1 - SHARE, 1}, {1, 0}},
            .Additive = true};
}

// Returns a glow with twelve rays in front of it. It looks like the pictures "Particles/glow" and "Particles/rays", but
// fills the screen only once, and without a texture.
Mesh Sunburst(float glowSize, Color glow, float raysSize, Color rays) {
    constexpr int RAYS = 12;
    constexpr float HALF_RAY = 7.4f, HALF_EDGE = 0.25f; // degrees; the edge is where a ray fades into the gap
    // Alpha over the distance from the middle. Between two of these distances, it changes evenly.
    constexpr std::array<Vec2, 4> GLOW{{{0, 1}, {0.25f, 0.75f}, {0.6f, 0.22f}, {1, 0}}};
    constexpr std::array<Vec2, 3> RAY{{{0, 0.9f}, {0.35f, 0.5f}, {1, 0}}};
    auto alphaAt = [](std::span<const Vec2> fade, float distance) {
        for (size_t i = 1; i < fade.size(); ++i)
            if (distance <= fade[i].X)
                return Lerp(fade[i - 1].Y, fade[i].Y, (distance - fade[i - 1].X) / (fade[i].X - fade[i - 1].X));
        return 0.f;
    };
    float glowRadius = glowSize / 2, raysRadius = raysSize / 2;
    std::array rings{0.f, 0.25f * glowRadius, 0.35f * raysRadius, 0.6f * glowRadius, glowRadius, raysRadius};
    std::ranges::sort(rings);
    Mesh mesh;
    for (int ray = 0; ray < RAYS; ++ray)
        for (auto [side, share] : {std::pair{-HALF_RAY - HALF_EDGE, 0.f},
                                   {-HALF_RAY + HALF_EDGE, 1.f},
                                   {HALF_RAY - HALF_EDGE, 1.f},
                                   {HALF_RAY + HALF_EDGE, 0.f}}) {
            float angle = (360.f / RAYS * float(ray) + side) * DEGREES;
            for (float radius : rings) {
                float a = glow.A * alphaAt(GLOW, radius / glowRadius),
                      b = share * rays.A * alphaAt(RAY, radius / raysRadius);
                mesh.Vertices.push_back(
                    {Vec2{std::cos(angle), std::sin(angle)} * radius,
                     {},
                     {a * glow.R + b * rays.R, a * glow.G + b * rays.G, a * glow.B + b * rays.B, 1}});
            }
        }
    size_t count = mesh.Vertices.size(), next = rings.size();
    for (size_t spoke = 0; spoke < count; spoke += next)
        for (size_t ring = 0; ring + 1 < next; ++ring)
            for (size_t corner : {size_t(0), size_t(1), next, size_t(1), next + 1, next})
                mesh.Indices.push_back(uint16_t((spoke + ring + corner) % count));
    return mesh;
}

Swarm Shine(float glowSize, Color glow, float raysSize, Color rays, float spin = RAYS_SPIN) {
    Swarm shine = Shine(1, WHITE);
    shine.Spin = spin;
    shine.Pictures.clear();
    shine.Shape = std::make_shared<const Mesh>(Sunburst(glowSize, glow, raysSize, rays));
    return shine;
}

// Rays that appear like Flash. They are for effects that fill the screen, where a picture of rays would look blurred.
Swarm LargeRays(float size, Color color, float life, float spin) {
    static const auto RAYS = std::make_shared<const Mesh>(Sunburst(1, WHITE.WithAlpha(0), 1, WHITE));
    Swarm flash = Flash("", size, color, life, spin);
    flash.Pictures.clear();
    flash.Shape = RAYS;
    flash.Additive = true;
    return flash;
}

// Streaks that shoot out from the centre
Swarm Streaks(int count, float speed, float size, Color color = WHITE) {
    return {.Duration = 0.6f,
            .Bursts = {{0, count}},
            .Life = {0.3f, 0.5f},
            .Speed = {speed * 0.7f, speed},
            .Size = {size * 0.6f, size},
            .Pictures = {"Particles/streak"},
            .Colors = {color},
            .AlphaOverLife = FADES,
            .FacesWay = true};
}

Swarm Confetti(int count, float speed, float size) {
    return {.Duration = 1.6f,
            .Bursts = {{0, count}},
            .Life = {0.9f, 1.5f},
            .Speed = {speed * 0.5f, speed},
            .Direction = 90,
            .Spread = 220,
            .Size = {size * 0.7f, size},
            .Rotation = {0, 360},
            .Spin = {-300, 300},
            .Pictures = {"Particles/confettiRed", "Particles/confettiGold", "Particles/confettiGreen",
                         "Particles/confettiBlue", "Particles/confettiOrange"},
            .Pull = {0, -9},
            .Drag = 1.2f,
            .AlphaOverLife = FADES};
}

Swarm Stars(int count, float speed, float size, const char* picture, Color color = WHITE) {
    return {.Duration = 0.9f,
            .Bursts = {{0, count}},
            .Life = {0.4f, 0.8f},
            .Speed = {speed * 0.4f, speed},
            .Size = {size * 0.5f, size},
            .Rotation = {-40, 40},
            .Spin = {-120, 120},
            .Pictures = {picture},
            .Colors = {color},
            .Drag = 2.5f,
            .SizeOverLife = POPS,
            .AlphaOverLife = FADES};
}

Swarm Coins(int count, float speed, float size) {
    return {.Duration = 1.4f,
            .Bursts = {{0, count}},
            .Life = {0.8f, 1.3f},
            .Speed = {speed * 0.6f, speed},
            .Direction = 90,
            .Spread = 70,
            .Size = {size * 0.8f, size},
            .Rotation = {0, 360},
            .Spin = {-400, 400},
            .Pictures = {"Particles/coin"},
            .Pull = {0, -12},
            .AlphaOverLife = FADES};
}

// A picture that stays visible. It is replaced by a new one every minute.
Swarm Still(const char* picture, float size, float spin = 0) {
    return {.Duration = 60,
            .Loop = true,
            .Bursts = {{0, 1}},
            .Life = 60,
            .Speed = 0,
            .Size = size,
            .Spin = spin,
            .Pictures = {picture}};
}

// The particles that a hook leaves behind
FXTemplate Trail(std::string name, std::vector<std::string> pictures, std::vector<Color> colors, float size) {
    return Make(std::move(name), {{.Duration = 2.5f,
                                   .Rate = 40,
                                   .Area = {0.1f, 0.1f},
                                   .Life = {0.4f, 0.9f},
                                   .Speed = {0.1f, 0.5f},
                                   .Size = {size * 0.5f, size},
                                   .Rotation = {0, 360},
                                   .Pictures = std::move(pictures),
                                   .Colors = std::move(colors),
                                   .SizeOverLife = Keys{{0, 1}, {1, 0.2f}},
                                   .AlphaOverLife = FADES,
                                   .StaysBehind = true}});
}

}

const SpecialFXBank& SpecialFXBank::Instance() {
    static const SpecialFXBank bank;
    return bank;
}

SpecialFXBank::SpecialFXBank() {
    // A splash: jets and drops leap up, foam spreads on the water, and rings run away from it.
    WaterSplashFX = Make("WaterSplash", {{.Duration = 1,
                                          .Bursts = {{0.05f, 1}, {0.3f, 1}},
                                          .Life = 1.1f,
                                          .Speed = 0,
                                          .Size = {2.8f, 3.6f},
                                          .Pictures = {"Particles/ripple"},
                                          .Colors = {{1, 1, 1, 0.6f}},
                                          .SizeOverLife = GROWS,
                                          .AlphaOverLife = FADES},
                                         {.Duration = 0.8f,
                                          .Bursts = {{0, 7}, {0.05f, 5}},
                                          .Area = {0.5f, 0},
                                          .Life = {0.4f, 0.75f},
                                          .Speed = {3.5f, 8},
                                          .Spread = 60,
                                          .Size = {0.7f, 1.4f},
                                          .Pictures = {"Particles/jet"},
                                          .Pull = {0, -16},
                                          .SizeOverLife = Keys{{0, 0.5f}, {0.25f, 1}, {1, 0.4f}},
                                          .AlphaOverLife = FADES,
                                          .FacesWay = true},
                                         {.Duration = 0.9f,
                                          .Bursts = {{0, 6}, {0.07f, 6}},
                                          .Area = {0.9f, 0},
                                          .Life = {0.5f, 0.95f},
                                          .Speed = {3, 8},
                                          .Spread = 80,
                                          .Size = {0.12f, 0.3f},
                                          .Pictures = {"Particles/drop"},
                                          .Pull = {0, -16},
                                          .AlphaOverLife = FADES,
                                          .StaysBehind = true},
                                         {.Duration = 0.9f,
                                          .Bursts = {{0, 1}},
                                          .Life = 0.9f,
                                          .Speed = 0,
                                          .Size = {2, 2.6f},
                                          .Pictures = {"Particles/foam"},
                                          .SizeOverLife = Keys{{0, 0.3f}, {0.15f, 1}, {1, 1.2f}},
                                          .AlphaOverLife = Keys{{0, 1}, {0.5f, 0.9f}, {1, 0}}}});
    // Where the line cuts through the surface: a jet as the fish starts to pull, then drops and foam.
    LineSprayFX = Make("LineSpray", {{.Duration = 1,
                                      .Loop = true,
                                      .Rate = 34,
                                      .Area = {0.4f, 0},
                                      .Life = {0.35f, 0.6f},
                                      .Speed = {3, 7},
                                      .Spread = 60,
                                      .Size = {0.18f, 0.36f},
                                      .Pictures = {"Particles/drop"},
                                      .Pull = {0, -16},
                                      .AlphaOverLife = FADES,
                                      .StaysBehind = true},
                                     {.Duration = 1,
                                      .Loop = true,
                                      .Rate = 9,
                                      .Life = {0.4f, 0.6f},
                                      .Speed = 0,
                                      .Size = {1, 1.7f},
                                      .Pictures = {"Particles/foam"},
                                      .SizeOverLife = Keys{{0, 0.3f}, {0.3f, 1}, {1, 1.2f}},
                                      .AlphaOverLife = FADES,
                                      .StaysBehind = true},
                                     {.Duration = 0.3f,
                                      .Bursts = {{0, 7}, {0.06f, 5}},
                                      .Area = {0.5f, 0},
                                      .Life = {0.4f, 0.7f},
                                      .Speed = {4, 9},
                                      .Spread = 50,
                                      .Size = {0.8f, 1.6f},
                                      .Pictures = {"Particles/jet"},
                                      .Pull = {0, -16},
                                      .SizeOverLife = Keys{{0, 0.5f}, {0.25f, 1}, {1, 0.4f}},
                                      .AlphaOverLife = FADES,
                                      .FacesWay = true,
                                      .StaysBehind = true}});
    // Behind the tail of a fish that pulls, for a fish that is two world units long and faces left.
    FishWakeFX = Make("FishWake", {{.Duration = 1,
                                    .Loop = true,
                                    .Rate = 14,
                                    .Bursts = {{0, 5}},
                                    .Area = {0.2f, 0.5f},
                                    .Life = {0.25f, 0.4f},
                                    .Speed = {3, 5},
                                    .Direction = 0,
                                    .Spread = 60,
                                    .Size = {0.9f, 1.7f},
                                    .Pictures = {"Particles/swish"},
                                    .SizeOverLife = GROWS,
                                    .AlphaOverLife = FADES,
                                    .FacesWay = true},
                                   {.Duration = 1,
                                    .Loop = true,
                                    .Rate = 26,
                                    .Bursts = {{0, 14}},
                                    .Area = {0.3f, 0.5f},
                                    .Life = {0.4f, 0.8f},
                                    .Speed = {2, 6},
                                    .Direction = 0,
                                    .Spread = 80,
                                    .Size = {0.15f, 0.42f},
                                    .Pictures = {"Particles/bubble"},
                                    .Pull = {0, 4},
                                    .Drag = 3,
                                    .AlphaOverLife = FADES,
                                    .StaysBehind = true}});
    LineSnapFX = Make("LineSnap", {Flash("Particles/burst", 3.4f, {1, 0.3f, 0.25f, 0.9f}, 0.5f),
                                   Flash("Particles/burst", 2.2f, WHITE, 0.4f), Streaks(10, 9, 1)});
    BiteAlertFX = Make("BiteAlert", {{.Duration = 0.65f,
                                      .Bursts = {{0, 1}},
                                      .Life = 0.65f,
                                      .Speed = 0,
                                      .Size = 2.8f,
                                      .Pictures = {"Particles/alert"},
                                      .SizeOverLife = Keys{{0, 0.3f}, {0.15f, 1.3f}, {0.3f, 1}, {1, 1}},
                                      .AlphaOverLife = Keys{{0, 1}, {0.8f, 1}, {1, 0}}}});
    LineRippleFX = Make("LineRipple", {{.Duration = 1.5f,
                                        .Loop = true,
                                        .Bursts = {{0, 1}, {0.25f, 1}},
                                        .Life = 1.1f,
                                        .Speed = 0,
                                        .Size = {3.6f, 4},
                                        .Pictures = {"Particles/ripple"},
                                        .SizeOverLife = GROWS,
                                        .AlphaOverLife = FADES,
                                        .StaysBehind = true}});
    HookTeaseFX = Make("HookTease", {Shock(1.1f, {1, 1, 1, 0.7f}), Stars(4, 1.5f, 0.3f, "Particles/sparkle")});
    // ParticlePrefab::FitTo scales the effects around a fish. The sizes here suit a fish that is two world units long.
    FishFightFX = Make("FishFight", {{.Duration = 1,
                                      .Loop = true,
                                      .Rate = 10,
                                      .Area = {1, 0.6f},
                                      .Life = {0.5f, 0.9f},
                                      .Speed = {2, 4},
                                      .Size = {0.2f, 0.45f},
                                      .Pictures = {"Particles/bubble"},
                                      .Pull = {0, 4},
                                      .Drag = 2,
                                      .AlphaOverLife = FADES,
                                      .StaysBehind = true}});
    SandFX = Make("Sand", {{.Duration = 0.5f,
                            .Bursts = {{0, 9}, {0.2f, 7}},
                            .Area = {1.6f, 0.3f},
                            .Life = {0.8f, 1.3f},
                            .Speed = {1.5f, 3.5f},
                            .Spread = 150,
                            .Size = {0.8f, 1.6f},
                            .Rotation = {0, 360},
                            .Pictures = {"Particles/puff"},
                            .Colors = {{0.95f, 0.85f, 0.61f, 0.9f}, {0.87f, 0.73f, 0.5f, 0.9f}},
                            .Pull = {0, -2},
                            .Drag = 3,
                            .SizeOverLife = Keys{{0, 0.4f}, {0.3f, 0.9f}, {1, 1.2f}},
                            .AlphaOverLife = FADES,
                            .StaysBehind = true},
                           {.Duration = 0.5f,
                            .Bursts = {{0, 12}, {0.25f, 8}},
                            .Area = {1.6f, 0.3f},
                            .Life = {0.6f, 1.1f},
                            .Speed = {3, 6},
                            .Spread = 150,
                            .Size = {0.1f, 0.22f},
                            .Pictures = {"Particles/dot"},
                            .Colors = {{1, 0.92f, 0.75f, 1}},
                            .Pull = {0, -7},
                            .Drag = 2,
                            .AlphaOverLife = FADES,
                            .StaysBehind = true}});
    InkFX = Make("Ink", {{.Duration = 0.5f,
                          .Bursts = {{0, 7}, {0.12f, 4}, {0.25f, 3}},
                          .Area = {0.8f, 0.6f},
                          .Life = {1, 1.6f},
                          .Speed = {0.8f, 2.4f},
                          .Size = {1, 1.9f},
                          .Rotation = {0, 360},
                          .Spin = {-40, 40},
                          .Pictures = {"Particles/puff"},
                          .Colors = {{0.13f, 0.07f, 0.25f, 0.85f}, {0.22f, 0.12f, 0.38f, 0.85f}},
                          .Drag = 2,
                          .SizeOverLife = GROWS,
                          .AlphaOverLife = FADES,
                          .StaysBehind = true}});
    // In the order of the enumeration Element, after None. The haze contrasts with the colours of the fish in front.
    struct {
        const char* Name;
        Color Haze;
        float Rise; // upward acceleration
    } constexpr ELEMENTS[] = {{"Dark", {0.6f, 0.4f, 1, 0.45f}, 2},      {"Electric", {0.3f, 0.2f, 0.75f, 0.5f}, 0},
                              {"Fire", {0.3f, 0.07f, 0.12f, 0.55f}, 4}, {"Grass", {0.06f, 0.3f, 0.22f, 0.5f}, -1.5f},
                              {"Ice", {0.08f, 0.28f, 0.75f, 0.5f}, -2}, {"Light", {0.75f, 0.28f, 0.4f, 0.45f}, 1}};
    for (auto& [name, haze, rise] : ELEMENTS)
        ElementFX.push_back(Make(name, {{.Duration = 0.7f,
                                         .Rate = 12,
                                         .Bursts = {{0, 4}},
                                         .Area = {1.6f, 0.8f},
                                         .Life = {0.5f, 0.9f},
                                         .Speed = {0.3f, 1.2f},
                                         .Size = {0.9f, 1.7f},
                                         .Rotation = {0, 360},
                                         .Pictures = {"Particles/puff"},
                                         .Colors = {haze},
                                         .Pull = {0, rise},
                                         .SizeOverLife = Keys{{0, 0.4f}, {0.3f, 0.9f}, {1, 1.2f}},
                                         .AlphaOverLife = FADES,
                                         .StaysBehind = true},
                                        {.Duration = 0.7f,
                                         .Rate = 16,
                                         .Bursts = {{0, 8}},
                                         .Area = {1.8f, 1},
                                         .Life = {0.6f, 1.1f},
                                         .Speed = {4, 8},
                                         .Size = {0.4f, 0.75f},
                                         .Rotation = {-50, 50},
                                         .Spin = {-120, 120},
                                         .Pictures = {std::string("Particles/mote") + name},
                                         .Pull = {0, rise},
                                         .Drag = 2,
                                         .SizeOverLife = POPS,
                                         .AlphaOverLife = FADES,
                                         .StaysBehind = true}}));
    FishStunFX = Make("FishStun", {{.Duration = 1,
                                    .Loop = true,
                                    .Rate = 9,
                                    .Area = {1.7f, 1.2f},
                                    .Life = 0.8f,
                                    .Speed = 0.8f,
                                    .Direction = 90,
                                    .Spread = 60,
                                    .Size = {0.35f, 0.6f},
                                    .Spin = {-180, 180},
                                    .Pictures = {"Particles/goldStar"},
                                    .SizeOverLife = POPS}});
    Swarm sparkles = Stars(0, 0.5f, 0.45f, "Particles/sparkle", {1, 0.95f, 0.7f, 1});
    sparkles.Loop = true;
    sparkles.Rate = 12;
    sparkles.Area = {2.6f, 1.8f};
    sparkles.StaysBehind = true;
    GreatFishFX = Make("GreatFish", {std::move(sparkles)});
    ElectrocutionFX =
        Make("Electrocution", {Flash("Particles/burst", 3.6f, {1, 0.97f, 0.7f, 0.9f}, 0.3f),
                               Stars(12, 7, 1.1f, "Particles/bolt"), Shock(4.5f, {1, 0.9f, 0.4f, 1}, 0.5f)});
    LootCoinFountainGameFX = Make("LootCoinFountainGame", {Coins(5, 7, 0.42f)});

    LootCoinFountainGUIFX = Make("LootCoinFountainGUI", {Stars(3, 5, 0.9f, "Particles/sparkle", GOLD)});
    ChestToSlotFX = Make("ChestToSlot", {Shock(6, GOLD), Stars(10, 9, 1.2f, "Particles/star", GOLD)});
    GearUpgradeFX = Make("GearUpgrade", {Shock(8, GOLD, 0.5f), Stars(18, 12, 1.5f, "Particles/goldStar")});
    FireworkFX = Make("Firework", {Shock(7, GOLD, 0.5f), Confetti(30, 16, 0.9f)});
    PowerUpActivationFX =
        Make("PowerUpActivation", {Stars(16, 10, 1.2f, "Particles/bolt"), Shock(8, {0.75f, 0.5f, 1, 1})});
    // WARM and COOL are colours of light for screens with a nearly black background.
    constexpr Color WARM = {1, 0.86f, 0.45f, 0.3f}, COOL = {0.2f, 0.55f, 1, 0.6f};
    Swarm glitter = Stars(0, 3, 1.4f, "Particles/sparkle", GOLD);
    glitter.Loop = true;
    glitter.Rate = 6;
    glitter.Area = {6, 5};
    VIPChestFX = Make("VIPChest", {std::move(glitter)});
    Swarm glints = Stars(0, 0.3f, 0.9f, "Particles/sparkle");
    glints.Loop = true;
    glints.Rate = 2;
    glints.Area = {3.6f, 2};
    ChestReadyFX = Make("ChestReady", {std::move(glints)});
    // Only a little wider than a chest slot. Longer rays would cover the boats beside it.
    Swarm halo = Still("Particles/glow", 5), beams = Still("Particles/rays", 4.8f, RAYS_SPIN);
    // Not additive: added light would be invisible on a bright sky.
    halo.Colors = beams.Colors = {{1, 0.82f, 0.2f, 1}};
    ChestHaloFX = Make("ChestHalo", {std::move(halo), std::move(beams)});
    ChestShineFX = Make("ChestShine", {Shine(30, {1, 0.8f, 0.35f, 0.6f}, 28, {1, 0.86f, 0.45f, 0.5f})});
    // The better the chest, the larger and longer the burst of light.
    auto chest = [this](const char* name, Color light, float size, std::vector<Swarm> extras) {
        ChestDropFX.push_back(Make(name, {Flash("Particles/glow", 34 * size, light.WithAlpha(0.7f), 0.9f),
                                          LargeRays(30 * size, light.WithAlpha(0.6f), 0.9f, 60)}));
        std::vector<Swarm> burst{Flash("Particles/glow", 36 * size, light.WithAlpha(0.8f), 0.7f * size),
                                 LargeRays(40 * size, light.WithAlpha(0.9f), 0.5f * size, 30), Shock(20 * size, light),
                                 Stars(24, 40, 2, "Particles/goldStar")};
        std::ranges::move(extras, std::back_inserter(burst));
        ChestOpenFX.push_back(Make(name, std::move(burst)));
    };
    constexpr Color BLUE = {0.2f, 0.6f, 1, 1}, VIOLET = {0.75f, 0.35f, 1, 1}, AMBER = {1, 0.66f, 0.1f, 1};
    chest("Default", {1, 0.84f, 0.4f, 1}, 1, {});
    chest("chestRare", BLUE, 1.2f, {Stars(20, 50, 2.4f, "Particles/sparkle", BLUE)});
    chest("chestEpic", VIOLET, 1.6f,
          {Stars(40, 60, 3, "Particles/sparkle", VIOLET), Shock(50, VIOLET, 0.6f), Confetti(40, 50, 1.6f)});
    chest("chestLegendary", AMBER, 2,
          {LargeRays(90, {1, 0.95f, 0.7f, 0.7f}, 1.2f, -30), Stars(50, 70, 3.5f, "Particles/sparkle"),
           Shock(60, GOLD, 0.6f), Confetti(70, 60, 1.8f)});
    Swarm rays = Still("Particles/rays", 22, 16);
    // Not additive: added light would be invisible on the pale background of the reward screens.
    rays.Colors = {{1, 0.68f, 0.12f, 0.85f}};
    GoodsShineFX = Make("GoodsShine", {std::move(rays)});
    LevelUpStarFX = Make("LevelUpStar",
                         {Shine(44, COOL, 40, WARM), Stars(24, 16, 1.6f, "Particles/goldStar"), Confetti(90, 26, 1)});
    // Small, to keep the numbers behind it readable, and white, because the stars of the rarity are golden
    Swarm twinkle = Stars(0, 0.6f, 0.6f, "Particles/sparkle", WHITE);
    twinkle.Loop = true;
    twinkle.Rate = 2;
    twinkle.Area = {3, 2};
    FishUpgradeAvailableFX = Make("FishUpgradeAvailable", {Shine(7, {1, 0.62f, 0.12f, 0.08f}), std::move(twinkle)});
    LoadingPFX = Make("LoadingPFX", {{.Duration = 60,
                                      .Loop = true,
                                      .Rate = 10,
                                      .Bursts = {{0, 30}},
                                      .Area = {44, 14},
                                      .Life = {2, 4},
                                      .Speed = {1, 2.5f},
                                      .Spread = 20,
                                      .Size = {0.4f, 1.3f},
                                      .Pictures = {"Particles/bubble"},
                                      .AlphaOverLife = FADES},
                                     Still("Menu/waitView", 9.5f),
                                     // A new picture replaces the wheel every minute. Nobody sees that, because the
                                     // wheel turns by a whole number of spokes in this time.
                                     Still("Menu/waitWheel", 14.25f, -15)});
    // For ImpactFX, strength is a rating or a rarity. For StarPopFX, it is the number of the star.
    for (int strength = 0; strength <= 5; ++strength) {
        float s = 1 + 0.25f * float(strength);
        ImpactFX.push_back(Make("Impact" + std::to_string(strength),
                                {LargeRays(22 * s, WARM, 2.5f, 12), Shock(7 * s, strength < 3 ? WHITE : GOLD),
                                 Confetti(10 + 10 * strength, 14 * s, 0.9f)}));
        StarPopFX.push_back(Make("StarPop" + std::to_string(strength),
                                 {Stars(5 + strength, 6 * s, 0.7f * s, "Particles/sparkle", GOLD)}));
    }

    constexpr Color LIGHT = {1, 1, 1, 0.8f};
    TrailsFX = {Trail("Default", {"Particles/glow"}, {LIGHT}, 0.3f),
                Trail("TrailBubbles", {"Particles/bubble"}, {WHITE}, 0.3f),
                Trail("TrailStars", {"Particles/goldStar", "Particles/sparkle"}, {WHITE}, 0.35f)};
    constexpr Color RARITIES[] = {Color{0.87f, 0.87f, 0.87f, 1}, Color{0.06f, 0.59f, 1, 1}, Color{0.2f, 1, 0.2f, 1},
                                  Color{0.93f, 0.28f, 1, 1}, Color{1, 0.82f, 0, 1}};
    for (int rarity = 1; rarity <= 5; ++rarity)
        TrailsFX.push_back(Trail("BaitTrailFXRarity" + std::to_string(rarity), {"Particles/spark", "Particles/glow"},
                                 {RARITIES[rarity - 1]}, 0.4f));
    for (int rarity = 1; rarity <= 5; ++rarity) {
        Color light = rarity == 1 ? Color{1, 0.93f, 0.65f, 1} : RARITIES[rarity - 1]; // grey would look dull
        BiteFX.push_back(
            Make("Bite" + std::to_string(rarity), {Flash("Particles/rays", 6, Lerp(light, WHITE, 0.35f), 0.45f, 60),
                                                   Shock(5, light, 0.35f),
                                                   Shock(3.2f, WHITE, 0.25f),
                                                   {.Duration = 0.5f,
                                                    .Bursts = {{0, 14}},
                                                    .Life = {0.3f, 0.5f},
                                                    .Speed = {6, 13},
                                                    .Size = {0.35f, 0.7f},
                                                    .Pictures = {"Particles/drop"},
                                                    .Colors = {WHITE, light},
                                                    .Drag = 2,
                                                    .AlphaOverLife = FADES,
                                                    .StaysBehind = true}}));
    }
    for (int rarity = 1; rarity <= 5; ++rarity) {
        // Legendary gear is golden or made of wood. On golden light it would be hard to see, so its light is red.
        bool isRed = rarity == 5;
        Color glow = isRed ? Color{0.75f, 0.08f, 0.14f, 1} : RARITIES[rarity - 1],
              rays = isRed ? Color{0.8f, 0.3f, 0.08f, 1} : glow;
        LootBoxFX.push_back(Make("LootBox" + std::to_string(rarity),
                                 {Shine(64, glow.WithAlpha(0.6f), 60, rays.WithAlpha(isRed ? 0.35f : 0.5f)),
                                  Shine(20, {1, 0.95f, 0.8f, isRed ? 0.15f : 0.6f}),
                                  Shock(6 + float(rarity), RARITIES[rarity - 1], 0.5f),
                                  Stars(6 + 5 * rarity, 10, 1, "Particles/sparkle", RARITIES[rarity - 1]),
                                  Confetti(15 * rarity, 20, 0.9f)}));
    }
    // These colours are stronger than RARITIES, because added light makes them paler.
    constexpr Color LIGHTS[] = {Color{0.5f, 0.62f, 0.78f, 1}, Color{0.08f, 0.5f, 1, 1}, Color{0.2f, 0.8f, 0.35f, 1},
                                Color{0.6f, 0.26f, 1, 1}, Color{1, 0.62f, 0.1f, 1}};
    for (int rarity = 1; rarity <= 5; ++rarity) {
        Color light = LIGHTS[rarity - 1];
        float r = float(rarity);
        Swarm shine =
            Shine(52 + 2 * r, light.WithAlpha(0.2f + 0.1f * r), 46 + 5 * r, light.WithAlpha(0.25f + 0.1f * r), 6);
        Swarm sparkles = Stars(0, 2, 1 + 0.15f * r, "Particles/sparkle", Lerp(light, WHITE, 0.5f));
        sparkles.Loop = true;
        sparkles.Rate = 5 * (r - 1);
        sparkles.Area = {34, 36};
        sparkles.Life = {0.7f, 1.4f};
        CatchFX.push_back(
            Make("Catch" + std::to_string(rarity),
                 {std::move(shine), std::move(sparkles), LargeRays(50 + 6 * r, light.WithAlpha(0.7f), 1.2f, 20),
                  Shock(30 + 4 * r, light, 0.6f)}));
    }
    auto hit = [](const char* name, Color outer, Color inner, Swarm flying) {
        return Make(name,
                    {Shock(5.5f, {1, 1, 1, 0.5f}, 0.45f), Flash("Particles/burst", 3.6f, outer.WithAlpha(0.8f), 0.4f),
                     Flash("Particles/burst", 2.4f, inner.WithAlpha(0.8f), 0.3f), Streaks(14, 10, 1.1f),
                     std::move(flying)});
    };
    HitsFX = {hit("Default", RED, GOLD, Stars(14, 13, 0.7f, "Particles/goldStar")),
              hit("HitConfetti", {0.29f, 0.85f, 0.84f, 1}, WHITE, Confetti(40, 9, 0.35f)),
              hit("HitLightning", {0.6f, 0.45f, 1, 1}, {1, 0.95f, 0.5f, 1}, Stars(16, 10, 1.2f, "Particles/bolt"))};
    Glows = {{"Default", {1, 1, 1, 1}}, {"GlowGold", {1, 0.86f, 0.42f, 1}}, {"GlowAurora", {0.55f, 1, 0.85f, 1}}};
}

}
