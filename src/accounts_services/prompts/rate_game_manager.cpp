#include "accounts_services/prompts/rate_game_manager.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/activities/activity_manager.h"
#include "economy/levels/player_level_manager.h"
#include "hud/menu/game_menu_context.h"

namespace tidewake {

RateGameManager& RateGameManager::Setup(GameMenuContext& context) {
    _context = &context;
    PlayerLevelManager& levels = context.Game().Player().LevelManager();
    if (levels.IsXPSet()) _prompt.SetCustomEventCount(levels.GetLevel());
    levels.Events().XPChangedEvent.Join(*this, [this](int level, int) { _prompt.SetCustomEventCount(level); });
    context.Events.PhotoSentToFishbookEvent.Join(*this,
                                                 [this] { _context->DoAfterRewards([this] { MaybeAskForRating(); }); });
    return *this;
}

void RateGameManager::MaybeAskForRating() {
    // Don't ask during an activity. The next photo that is added to the fish book is another chance to ask.
    if (_context->Game().ActivityManager().IsActive()) return;
    _prompt.Show(_context->Canvas(), {"txt_rateGameTitle", "txt_rateGameDescription", "txt_rateGameRateButtonTitle",
                                      "txt_rateGameLaterButtonTitle", "txt_rateGameNeverButtonTitle"});
}

}
