// Light and weather over the sea. They follow from the clock alone, so all rooms share them and nothing is kept.
#pragma once

#include "model/wire_enums.h"

namespace tidewake::server {

struct Weather {
    static constexpr int64_t HOUR = 3600; // seconds

    // Dawn, day, dusk, night. Now and then it rains through the day, or the night is a storm.
    static MeteoStatus Of(int64_t spell) {
        constexpr MeteoStatus CYCLE[] = {MeteoStatus::Dawn, MeteoStatus::Day, MeteoStatus::Dusk, MeteoStatus::Night};
        int64_t day = spell / 4;
        if (spell % 4 == 1 && day % 3 == 2) return MeteoStatus::Rain;
        if (spell % 4 == 3 && day % 4 == 1) return MeteoStatus::Storm;
        return CYCLE[spell % 4];
    }
};

}
