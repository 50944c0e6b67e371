// Asks players to rate the game in the store, once they have made enough progress. Nobody who has agreed or refused is
// asked again.
#pragma once

#include "common/date_time.h"

namespace tidewake {

class OrvelCanvas;

class RatingPrompt {
public:
    static constexpr int MIN_EVENT_COUNT = 7;
    static constexpr double SECONDS_UNTIL_LATER = 7 * 86400;

    RatingPrompt();
    // Sets how far the player has got, such as the player's level. Below MIN_EVENT_COUNT, IsDue returns false.
    void SetCustomEventCount(int count);
    bool IsDue() const;

    struct Texts {
        const char *Title, *Message, *Rate, *Later, *Never;
    };
    void Show(OrvelCanvas& canvas, const Texts& texts); // does nothing unless IsDue

private:
    struct Statistics {
        int CustomEventCount = 0;
        bool IsAnswered = false;
        int64_t NotBefore = 0; // earliest time to ask again, in Unix seconds

        void Fields(auto& field) {
            field("CustomEventCount", CustomEventCount);
            field("IsAnswered", IsAnswered);
            field("NotBefore", NotBefore);
        }
    };
    void Save();

    Statistics _statistics; // saved on this device
};

}
