// Popups with offers: for players who have run out of bait or can't afford a price, and the bait promotion.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

class OutOfBaitPopup : public OrvelView {
public:
    // Shows a sad fisher, who cheers up when there is bait again. All products must give the bait that has run out. If
    // the player goes to the shop, onDismiss isn't called.
    static void Show(GameMenuContext& context, const ProductDatabase::Products& baitProducts,
                     const std::function<void()>& onDismiss);
};

class LootMissingPopup : public OrvelView {
public:
    static void Show(GameMenuContext& context, const ProductDatabase::Products& products, LootID lootId,
                     int missingAmount);
};

class BaitOfferPopup : public OrvelView {
public:
    static void Show(GameMenuContext& context, const ProductDatabase::Products& products,
                     std::function<void()> onDismiss);
    void OnPop() override {
        OrvelView::OnPop();
        _onDismiss();
    }

private:
    std::function<void()> _onDismiss;
};

}
