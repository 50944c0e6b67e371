// Offers for who has run out of something, bait on the hook or money for a price, and special ones for everybody.
#pragma once

#include "gamedata/product_database.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

class OutOfBaitPopup : public OrvelView {
public:
    // A sad fisher, who cheers up as soon as there is bait again. The way to the shop is no dismissal.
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
