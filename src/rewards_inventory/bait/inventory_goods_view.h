// What the player has of one kind of goods: the selected one with what can be done, and all of them below.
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
    struct Action { // of the second button
        std::string Text;
        bool IsPossible = false;
    };
    struct Kind {
        GoodsType Type = GoodsType::None;
        const char* Title = "";
        bool HasGetMoreButton = false;
        bool AllowDoubleTapToEquip = false; // a second touch on the selected one uses it
        std::vector<uint16_t> Ids;          // in their order
        std::function<bool(uint16_t id)> CanBuy, IsFull;
        std::function<Action(uint16_t id)> GetAction;
    };
    static InventoryGoodsView& Create(GameMenuContext& context, Kind kind, uint16_t selectedId);
    GoodsType Type() const { return _kind.Type; }

    Event<uint16_t> BuyButtonClickedEvent, EquipButtonClickedEvent, SelectedGoodsItemChangedEvent;
    OrvelButton *GetMoreButton = nullptr, *EquipButton = nullptr;
    OrvelWidget* GetGoodsWidget(uint16_t id) const; // none when it is not listed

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
