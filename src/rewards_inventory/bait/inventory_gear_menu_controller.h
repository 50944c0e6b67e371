// Opens the player's baits, to put one on the hook, and the power-ups, to use one. Offers more of a bait that has run
// out.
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
    void ShowBaitInventory(); // only with a hook to put the bait on
    void ShowPowerUpInventory();

    OrvelWidget* GetEquippablePremiumBaitButton() const; // the plainest; none while the baits are not shown

private:
    void OnOutOfBait();
    void Buy(GoodsType goodsType, uint16_t id);

    GameMenuContext* _context = nullptr;
    Weak<InventoryGoodsView> _baitInventoryView;
};

}
