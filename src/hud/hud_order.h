// The drawing order over the sea, from far to near: the z of each part, in world units. The names of other players, and
// the bars of fish that aren't on this player's line, are behind the HUD. Each popup is 10 units in front of whatever
// it covers.
#pragma once

namespace tidewake {

struct HudOrder {
    static constexpr float Hud = 0;
    static constexpr float LessonVeil = -3;
    // The bars of the fish on this player's line. The player needs to see them in the lesson on reeling.
    static constexpr float OwnFish = -3.5f;
    static constexpr float Menu = -5; // the menu and the chat
    static constexpr float BeforePopups = -90;
};

}
