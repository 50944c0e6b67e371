// Asks players for a rating in the store: those who have come far enough, and nobody again who has answered.
#pragma once

#include "common/date_time.h"

namespace tidewake {

class OrvelCanvas;

class RateKit {
public:
    static constexpr int MIN_EVENT_COUNT = 7;
    static constexpr double SECONDS_UNTIL_LATER = 7 * 86400;

    RateKit();
    void SetCustomEventCount(int count); // how far the player has come
    bool IsDue() const;

    struct Texts {
        const char *Title, *Message, *Rate, *Later, *Never;
    };
    void Show(OrvelCanvas& canvas, const Texts& texts); // only when it is due

private:
    struct Statistics {
        int CustomEventCount = 0;
        bool IsAnswered = false;
        int64_t NotBefore = 0; // Unix seconds

        void Fields(auto& field) {
            field("CustomEventCount", CustomEventCount);
            field("IsAnswered", IsAnswered);
            field("NotBefore", NotBefore);
        }
    };
    void Save();

    Statistics _statistics; // kept on the device
};

}
