// Light and weather over the sea. They depend only on the clock, so nothing is saved, and all rooms share them except
// the tutorial's, where it is always day.
#pragma once

#include "model/wire_enums.h"
#include "server/game/server_rules.h"

namespace tidewake::server {

struct Weather {
    // Dawn, day, dusk and night follow each other. Now and then, rain replaces a whole day, or a storm a whole night.
    static MeteoStatus Of(int64_t time, const ServerRules& rules) {
        constexpr MeteoStatus CYCLE[] = {MeteoStatus::Dawn, MeteoStatus::Day, MeteoStatus::Dusk, MeteoStatus::Night};
        int64_t spell = time / rules.LightSeconds, day = spell / 4;
        if (spell % 4 == 1 && day % rules.DaysToRain == rules.DaysToRain - 1) return MeteoStatus::Rain;
        if (spell % 4 == 3 && day % rules.NightsToStorm == 1 % rules.NightsToStorm) return MeteoStatus::Storm;
        return CYCLE[spell % 4];
    }
};

}
