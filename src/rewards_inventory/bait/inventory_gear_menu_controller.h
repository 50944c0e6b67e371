// Opens the inventory of baits, where the player puts a bait on the hook, and the inventory of power-ups. When the bait
// on the hook has run out, offers more of it.
#pragma once

#include "engine/component.h"
#include "model/wire_enums.h"

namespace tidewake {

class GameMenuContext;
class InventoryGoodsView;
class OrvelWidget;

class InventoryGearMenuController : public Component {
public:
    InventoryGearMenuController& Setup(GameMenuContext& context);
    void ShowBaitInventory(); // does nothing until the player's boat and hook have appeared
    void ShowPowerUpInventory();

    // Returns the button of the premium bait with the lowest rarity, or null if no such button is on the screen.
    OrvelWidget* GetEquippablePremiumBaitButton() const;

private:
    void OnOutOfBait();
    void Buy(GoodsType goodsType, uint16_t id);

    GameMenuContext* _context = nullptr;
    Weak<InventoryGoodsView> _baitInventoryView;
};

}
