// The bait on the hook with what is left of it, and how many a cast spends.
#pragma once

#include "gamedata/bait_database.h"
#include "model/goods_item.h"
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

    bool HandleFinger(const FingerRef& finger) override; // a touch elsewhere closes the tray

private:
    void ShowButtons(bool isOpen);
    OrvelButton& AddMultiplier(int value);

    OrvelLayout* _widgetLayout = nullptr;
    OrvelButton* _baitButton = nullptr;
    OrvelLabel* _amountLabel = nullptr;
    const BaitConfig* _baitConfig = nullptr;
    OrvelWidget* _tile = nullptr;
    std::vector<OrvelButton*> _multiplierButtons; // the one chosen, or all of the tray
    bool _featureBaitMultiplier = false, _isOpen = false;
    int _baitMultiplier = 1;
};

}
