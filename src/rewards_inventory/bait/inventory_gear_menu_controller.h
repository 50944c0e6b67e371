// Opens the inventories of baits, to put one on the hook, and of power-ups, to use one. When the bait on the hook has
// run out, offers more of it.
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
    void ShowBaitInventory(); // does nothing if the player has no hook
    void ShowPowerUpInventory();

    OrvelWidget* GetEquippablePremiumBaitButton() const; // the one of lowest rarity; null if none is on the screen

private:
    void OnOutOfBait();
    void Buy(GoodsType goodsType, uint16_t id);

    GameMenuContext* _context = nullptr;
    Weak<InventoryGoodsView> _baitInventoryView;
};

}
