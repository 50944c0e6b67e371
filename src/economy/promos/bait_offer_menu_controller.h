// A promotion that offers bait in large packs, to players who can afford at least one of them.
#pragma once

#include "economy/promos/scheduled_promo_menu_controller.h"
#include "gamedata/product_database.h"

namespace tidewake {

class BaitOfferMenuController : public Component, public IScheduledPromoMenuController {
public:
    BaitOfferMenuController& Setup(GameMenuContext& context, ScheduledPromoMenuController& promos);

    ScheduledPromoID PromoID() const override { return ScheduledPromoID::BaitOffer; }
    void Show(std::function<void()> onDismiss) override;
    bool IsAvailable() const override;

private:
    ProductDatabase::Products GetOffers() const;

    GameMenuContext* _context = nullptr;
};

}
