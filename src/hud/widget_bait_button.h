// The bait on the hook, how much of it is left, and the multiplier: how many baits each cast uses.
#pragma once

#include "rewards_inventory/goods/widget_goods.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class WidgetBaitButton : public OrvelWidget {
public:
    static WidgetBaitButton& Create(bool featureBaitMultiplier, int baitMultiplier);

    void SetBait(BaitItem newBait, const BaitConfig& baitConfig);
    void UpdateBaitCount(BaitItem bait); // ignored if another bait is shown
    void UpdateBaitMultiplier(int baitMultiplier);

    Event<> BaitButtonClickedEvent;
    Event<int> MultiplierSelectedEvent;

    void CloseTrayUnless(const FingerRef& finger); // closes the tray unless the finger is on this widget
    bool CloseTray();                              // returns true if the tray was open

private:
    void ShowButtons(bool isOpen);
    OrvelButton& AddMultiplier(int value);

    OrvelLayout* _widgetLayout = nullptr;
    OrvelButton* _baitButton = nullptr;
    WidgetGoodsBait* _baitWidget = nullptr;
    OrvelWidget* _rarityStrip = nullptr; // behind the name of the rarity
    const BaitConfig* _baitConfig = nullptr;
    std::vector<OrvelButton*> _multiplierButtons; // only the chosen multiplier, or all of them while the tray is open
    bool _featureBaitMultiplier = false, _isOpen = false;
    int _baitMultiplier = 1;
};

}
