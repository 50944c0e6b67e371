#include "economy/promos/scheduled_promo_menu_controller.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/levels/player_level_manager.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"

namespace tidewake {

ScheduledPromoMenuController& ScheduledPromoMenuController::Setup(GameMenuContext& context) {
    _context = &context;
    _promoManager = &context.Game().ScheduledPromoManager();
    context.Game().Player().LevelManager().Events().XPReadyEvent.Join(*this,
                                                                      &ScheduledPromoMenuController::MaybeShowPromo);
    return *this;
}

void ScheduledPromoMenuController::RegisterPromo(IScheduledPromoMenuController& promo) {
    if (std::ranges::find(_promos, &promo) != _promos.end()) return;
    _promos.push_back(&promo);
    MaybeShowPromo();
}

void ScheduledPromoMenuController::MaybeShowPromo() {
    if (_isOneWaiting) return;
    auto due = std::ranges::find_if(_promos, [this](IScheduledPromoMenuController* promo) {
        return promo->IsAvailable() && _promoManager->IsReady(promo->PromoID());
    });
    if (due == _promos.end()) return;
    _isOneWaiting = true;
    _context->DoAfterRewards([this, promo = *due] { // with the rewards, the player may be able to afford the offer
        _isOneWaiting = false;
        if (std::ranges::find(_promos, promo) != _promos.end()) ShowPromo(*promo);
    });
}

// ResetHUDOffset moves the HUD's level and money counters behind the promotion. When the player closes the promotion,
// BringToFront moves them back.
void ScheduledPromoMenuController::ShowPromo(IScheduledPromoMenuController& promo) {
    _promoManager->OnPromoSeen(promo.PromoID());
    _context->HudView().ResetHUDOffset();
    promo.Show([this] { _context->HudView().BringToFront(); });
}

}
