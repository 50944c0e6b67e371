// How dark it is, for everything that shines only at night, and how the light falls on boats and fish.
#pragma once

#include "common/mathfx.h"
#include "engine/vector.h"

namespace tidewake {

struct NightLight {
    // Returns 0 by day, at dusk and in the rain, 1 at night, and values in between in a storm and while the light
    // changes. The tint is the colour of the light on the scenery.
    static float DarknessOf(Color tint) {
        constexpr float DUSK = 0.7f, NIGHT = 0.52f; // share of green, which is the best measure of brightness
        return std::clamp((DUSK - tint.G) / (DUSK - NIGHT), 0.f, 1.f);
    }

    // Boats, people and fish get only a part of the tint, so that they stay easy to see. Their light is never greener
    // than it is red, because yellow fish would look green in it.
    static Color OnBoats(Color tint) {
        Color light = Lerp(WHITE, tint, SHARE);
        return {std::max(light.R, light.G), light.G, light.B, 1};
    }
    static float DarknessOnBoats(Color light) { return DarknessOf({0, 1 - (1 - light.G) / SHARE, 0}); }

private:
    static constexpr float SHARE = 0.5f;
};

}
