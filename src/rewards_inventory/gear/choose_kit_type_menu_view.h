// The player's equipped gear: a preview of the boat with the fisher, the total of all attributes, and a button for each
// kit, to change it.
#pragma once

#include "rewards_inventory/gear/kit_widgets.h"
#include "ui/orvel_view.h"

#include <map>

namespace tidewake {

class KitLoadout;
class WidgetTicker;

class ChooseKitTypeMenuView : public OrvelView {
public:
    static ChooseKitTypeMenuView& Create(GameMenuContext& context, const KitLoadout& kitLoadout,
                                         std::function<void()> onDismiss);

    OrvelButton* GetMoreButton = nullptr;
    Event<GoodsType> KitClickedEvent;
    OrvelWidget* GetGearButton(GoodsType gearType) const;

private:
    OrvelWidget& CreateSummary(std::initializer_list<FishingAttribute> attributes);
    OrvelWidget& CreateSlots();
    void UpdateKitPreview();
    void RefreshAttributes();
    void RefreshButtons();
    std::string GetTickerText() const;

    GameMenuContext* _context = nullptr;
    const KitLoadout* _kitLoadout = nullptr;
    OrvelWidget *_previewBox = nullptr, *_boatHolder = nullptr;
    // One line of text with the cosmetic effects, and with attributes that have no label of their own. Null if there
    // are none.
    WidgetTicker* _ticker = nullptr;
    OrvelLayout* _previewLayout = nullptr;
    std::map<GoodsType, KitInventoryButton*> _buttonKit;
    std::map<FishingAttribute, OrvelLabel*> _attributeValueLabels;
};

}
