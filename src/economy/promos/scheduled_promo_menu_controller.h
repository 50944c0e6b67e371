// Shows the first promotion that is due, as soon as the player isn't busy and no rewards are waiting.
#pragma once

#include "economy/promos/scheduled_promo_manager.h"
#include "engine/component.h"

namespace tidewake {

class GameMenuContext;

class IScheduledPromoMenuController { // the menu of one kind of promotion
public:
    virtual ~IScheduledPromoMenuController() = default;
    virtual ScheduledPromoID PromoID() const = 0;
    virtual void Show(std::function<void()> onDismiss) = 0;
    virtual bool IsAvailable() const = 0; // false if there is nothing to offer now
};

class ScheduledPromoMenuController : public Component {
public:
    ScheduledPromoMenuController& Setup(GameMenuContext& context);
    void RegisterPromo(IScheduledPromoMenuController& promo);
    void UnregisterPromo(IScheduledPromoMenuController& promo) { std::erase(_promos, &promo); }

private:
    void MaybeShowPromo();
    void ShowPromo(IScheduledPromoMenuController& promo);

    GameMenuContext* _context = nullptr;
    ScheduledPromoManager* _promoManager = nullptr;
    std::vector<IScheduledPromoMenuController*> _promos;
    bool _isOneWaiting = false; // a promotion is waiting to be shown
};

}
