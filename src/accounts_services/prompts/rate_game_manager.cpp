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
    context.Events.FishSoldEvent.Join(*this, [this] { _isQuiet = true; });
    context.Canvas().Events.ViewPushedEvent.Join(*this, [this](OrvelView&) { _isQuiet = false; });
    context.Events.PhotoSentToFishbookEvent.Join(*this,
                                                 [this] { _context->DoAfterRewards([this] { MaybeAskForRating(); }); });
    return *this;
}

void RateGameManager::MaybeAskForRating() {
    // Don't ask during an activity, or right before or after another popup, such as the results of an activity. The
    // next photo that is added to the fish book is another chance to ask.
    const GameContext& game = _context->Game();
    const ActivityRef& activity = game.ActivityManager().GetActivity();
    bool awaitsResults = activity && !activity->Finalized && activity->Scheduling.IsStarted(game.Time().UtcNow());
    if (!_isQuiet || awaitsResults || _context->HasQueuedActions()) return;
    _prompt.Show(_context->Canvas(), {"txt_rateGameTitle", "txt_rateGameDescription", "txt_rateGameRateButtonTitle",
                                      "txt_rateGameLaterButtonTitle", "txt_rateGameNeverButtonTitle"});
}

}
