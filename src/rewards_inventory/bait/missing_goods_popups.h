// Offers for who has run out of something, bait on the hook or money for a price, and special ones for everybody.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class FisherController;
class GameMenuContext;
class WidgetReward;

class OutOfBaitPopup : public OrvelView {
public:
    // A sad fisher, who cheers up as soon as there is bait again
    static OutOfBaitPopup& Create(GameMenuContext& context, const ProductDatabase::Products& baitProducts);
    OrvelButton* GetMoreButton = nullptr;
    Event<const ProductConfig&, WidgetReward&> BuyEvent;
};

class LootMissingPopup : public OrvelView {
public:
    static LootMissingPopup& Create(GameMenuContext& context, const ProductDatabase::Products& products, LootID lootId,
                                    int missingAmount, bool showMoreOffer);
    OrvelButton* MoreOffersButton = nullptr; // only when asked for
    Event<const ProductConfig&, WidgetReward&> BuyEvent;
};

class BaitOfferPopup : public OrvelView {
public:
    static BaitOfferPopup& Create(GameMenuContext& context, const ProductDatabase::Products& products);
    OrvelButton* GetMoreButton = nullptr;
    Event<const ProductConfig&, WidgetReward&> BuyEvent;
    Event<> DismissEvent; // it is closed

    void OnPop() override {
        OrvelView::OnPop();
        DismissEvent.Raise();
    }
};

}
