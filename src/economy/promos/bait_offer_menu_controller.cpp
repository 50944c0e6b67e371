#include "economy/promos/bait_offer_menu_controller.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/goods/player_goods_manager.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/bait/missing_goods_popups.h"

namespace tidewake {

BaitOfferMenuController& BaitOfferMenuController::Setup(GameMenuContext& context,
                                                        ScheduledPromoMenuController& promos) {
    _context = &context;
    promos.RegisterPromo(*this);
    return *this;
}

ProductDatabase::Products BaitOfferMenuController::GetOffers() const {
    return _context->Game().Databases().ProductDB().GetConfigByGroupID(ProductGroupID::BaitSpecialOffer);
}

bool BaitOfferMenuController::IsAvailable() const {
    const PlayerGoodsManager& goods = _context->Game().Player().GoodsManager();
    return std::ranges::any_of(GetOffers(),
                               [&goods](const ProductConfig* offer) { return goods.CanExpense(offer->Cost); });
}

void BaitOfferMenuController::Show(std::function<void()> onDismiss) {
    BaitOfferPopup::Show(*_context, GetOffers(), std::move(onDismiss));
}

}
