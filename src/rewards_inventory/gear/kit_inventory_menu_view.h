// All of the player's gear of one type, with details of the selected kit above it.
#pragma once

#include "rewards_inventory/gear/kit_widgets.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class KitInventoryMenuView : public OrvelView {
public:
    static KitInventoryMenuView& Create(GameMenuContext& context, GoodsType gearTypeFilter, Kit& currentKit);
    GoodsType GearType() const { return _gearTypeFilter; }

    Event<Kit&> SellEvent, UpgradeEvent, EquipEvent, SelectEvent, FavoriteEvent;
    OrvelButton& GetUpgradeButton() const { return *_detailsBox->UpgradeButton; }
    Vec3 GetGearWidgetPos() const { return _detailsBox->GetGearWidgetPos(); }

private:
    void RefreshInventory(); // adds buttons for new kits
    KitInventoryButton& CreateKitButton(Kit& kit);
    void ApplySorting();
    void Select(Kit& kit);
    void ScrollToCurrent();
    void OnKitDeleted(const Kit& kit);

    GameMenuContext* _context = nullptr;
    GoodsType _gearTypeFilter = GoodsType::None;
    Kit* _selectedKit = nullptr;
    KitInventoryDetailsBoxWidget* _detailsBox = nullptr;
    OrvelWidget* _selector = nullptr; // the frame around the selected kit; a child of its button
    OrvelDynamicGrid* _grid = nullptr;
    OrvelScroller* _scroller = nullptr;
    std::map<uint64_t, KitInventoryButton*> _kitButtons; // the buttons in _grid, by kit ID
};

}
