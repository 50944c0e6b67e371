// Opens the gear screens and handles their buttons. After a change of gear, the player rejoins the room, because boats
// get their owner's gear only when they appear.
#pragma once

#include "engine/component.h"
#include "model/wire_enums.h"

namespace tidewake {

class GameMenuContext;
class Kit;
class KitInventoryMenuView;

class KitInventoryMenuController : public Component {
public:
    KitInventoryMenuController& Setup(GameMenuContext& context);
    void ShowChooseKitTypeMenu();

private:
    Task RejoinCR();
    void ShowKitInventory(GoodsType gearTypeFilter);
    void SellKit(Kit& kit);
    void UpgradeKit(const KitInventoryMenuView& view, Kit& kit);
    void EquipKit(KitInventoryMenuView& view, Kit& kit);

    GameMenuContext* _context = nullptr;
    bool _kitLoadoutChanged = false; // true if the gear has changed since the gear menu was opened
    TaskHandle _rejoining;
};

}
