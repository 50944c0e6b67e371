// Light and weather over the sea. They depend only on the clock, so nothing is saved, and all rooms share them except
// the tutorial's, where it is always day.
#pragma once

#include "model/wire_enums.h"
#include "server/game/server_rules.h"

namespace tidewake::server {

struct Weather {
    // Dawn, day, dusk and night follow each other. The day lasts twice as long, so that the cycle takes five hours: if
    // it took four, players who always play at the same time of day would always see the same light. Now and then, rain
    // replaces the first half of a day, or a storm a whole night.
    static MeteoStatus Of(int64_t time, const ServerRules& rules) {
        constexpr MeteoStatus CYCLE[] = {MeteoStatus::Dawn, MeteoStatus::Day, MeteoStatus::Day, MeteoStatus::Dusk,
                                         MeteoStatus::Night};
        // With spells of an hour, 24 cycles take exactly five days. If the count did not repeat a number then, rain and
        // storms would always come at the same times of day.
        int64_t spell = time / rules.LightSeconds, now = spell % 5, day = spell / 5 - spell / 120;
        if (now == 1 && day % rules.DaysToRain == rules.DaysToRain - 1) return MeteoStatus::Rain;
        if (now == 4 && day % rules.NightsToStorm == 1 % rules.NightsToStorm) return MeteoStatus::Storm;
        return CYCLE[now];
    }
};

}
