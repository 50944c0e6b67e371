// What covers what over the sea, from far to near: the z of each part, in world units. The words over others' boats and
// fish lie behind the HUD, and each popup 10 before whatever it covers.
#pragma once

namespace tidewake {

struct HudOrder {
    static constexpr float Hud = 0;
    static constexpr float LessonVeil = -3;
    static constexpr float OwnFish = -3.5f; // its meter: who learns to reel watches it
    static constexpr float Menu = -5;       // also the chat
    static constexpr float BeforePopups = -90;
};

}
