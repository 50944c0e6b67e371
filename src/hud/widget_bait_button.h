// The bait on the hook with what is left of it, and how many a cast spends.
#pragma once

#include "rewards_inventory/goods/widget_goods.h"
#include "ui/orvel_button.h"
#include "ui/orvel_layout.h"

namespace tidewake {

class WidgetBaitButton : public OrvelWidget {
public:
    static WidgetBaitButton& Create(bool featureBaitMultiplier, int baitMultiplier);

    void SetBait(BaitItem newBait, const BaitConfig& baitConfig);
    void UpdateBaitCount(BaitItem bait); // of the bait that is shown
    void UpdateBaitMultiplier(int baitMultiplier);

    Event<> BaitButtonClickedEvent;
    Event<int> MultiplierSelectedEvent;

    void CloseTrayUnless(const FingerRef& finger); // touches it
    bool CloseTray();                              // whether it was open

private:
    void ShowButtons(bool isOpen);
    OrvelButton& AddMultiplier(int value);

    OrvelLayout* _widgetLayout = nullptr;
    OrvelButton* _baitButton = nullptr;
    WidgetGoodsBait* _baitWidget = nullptr;
    const BaitConfig* _baitConfig = nullptr;
    std::vector<OrvelButton*> _multiplierButtons; // the one chosen, or all of the tray
    bool _featureBaitMultiplier = false, _isOpen = false;
    int _baitMultiplier = 1;
};

}
