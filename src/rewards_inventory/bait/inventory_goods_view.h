// The player's inventory of one kind of goods: the selected item with its buttons, and all items below it.
#pragma once

#include "hud/widgets/widget_titled_box.h"
#include "model/wire_enums.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class GameMenuContext;

class InventoryGoodsView : public OrvelView {
public:
    struct Action { // what EquipButton says, and whether it can be used
        std::string Text;
        bool IsPossible = false;
    };
    struct Kind {
        GoodsType Type = GoodsType::None;
        const char* Title = "";
        bool HasGetMoreButton = false;
        bool AllowDoubleTapToEquip = false; // tapping the selected item again equips it
        std::vector<uint16_t> Ids;          // in display order
        std::function<bool(uint16_t id)> CanBuy, IsFull;
        std::function<Action(uint16_t id)> GetAction;
    };
    static InventoryGoodsView& Create(GameMenuContext& context, Kind kind, uint16_t selectedId);
    GoodsType Type() const { return _kind.Type; }

    Event<uint16_t> BuyButtonClickedEvent, EquipButtonClickedEvent, SelectedGoodsItemChangedEvent;
    OrvelButton *GetMoreButton = nullptr, *EquipButton = nullptr;
    OrvelWidget* GetGoodsWidget(uint16_t id) const; // null if these goods aren't listed

private:
    OrvelWidget& CreateDetailsBox();
    void AddItemButton(uint16_t id);
    void Select(uint16_t id);
    void RefreshButtons();

    GameMenuContext* _context = nullptr;
    Kind _kind;
    uint16_t _selectedGoodsId = 0;
    WidgetTitledBox* _selectedBox = nullptr;
    OrvelWidget *_selector = nullptr, *_selectedPicture = nullptr;
    OrvelLabel* _descriptionLabel = nullptr;
    OrvelButton* _buyButton = nullptr;
    OrvelDynamicGrid* _grid = nullptr;
    std::map<uint16_t, OrvelWidget*> _goodsWidgets;
};

}
