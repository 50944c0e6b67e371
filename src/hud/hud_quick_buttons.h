// Buttons beside the sea that are there only while they have something to offer: messages, rewards of missions, a fish
// to raise.
#pragma once

#include "gamedata/fish_database.h"
#include "model/goods_item.h"
#include "ui/orvel_button.h"

namespace tidewake {

class GameMenuContext;
class WidgetBadge;

// A column of places, one for each button, so that none moves away from under a finger when another comes or goes. On a
// wide screen, where it is too low for all, the first shrinks to fit, and others stand in a second one to its left.
class HudButtonColumn : public OrvelWidget {
public:
    bool TouchIsInZone(const FakeTouch& touch) const override; // of its places, wherever they lie

protected:
    void LayoutChildsImpl() override;
};

class HudQuickButtons : public Component {
public:
    HudQuickButtons& Setup(GameMenuContext& context, OrvelWidget& column);

private:
    void RefreshInbox();
    void RefreshMissions();
    void RefreshFishUpgrade();
    struct CountButton {
        OrvelWidget* Place = nullptr;
        OrvelButton* Button = nullptr;
        WidgetBadge* Badge = nullptr;
    };
    void Show(CountButton& shown, int count, const char* icon, std::function<void()> onClick);

    GameMenuContext* _context = nullptr;
    CountButton _inbox, _missions;
    OrvelWidget* _upgradeFishPlace = nullptr;
    OrvelButton* _upgradeFishButton = nullptr;
    const FishConfig* _fishConfig = nullptr; // that can be raised
    GoodsItem _upgradeCost;
};

}
