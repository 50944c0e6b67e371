// Asks for a rating at a good moment: after a photo has been added to the fish book.
#pragma once

#include "accounts_services/prompts/rating_prompt.h"
#include "engine/component.h"

namespace tidewake {

class GameMenuContext;

class RateGameManager : public Component {
public:
    RateGameManager& Setup(GameMenuContext& context);
    void MaybeAskForRating();

private:
    GameMenuContext* _context = nullptr;
    RatingPrompt _prompt;
    bool _isQuiet = false; // true if no view has opened since the player last sold a fish
};

}
