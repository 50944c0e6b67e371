// Buttons next to the sea that are shown only while they are of use: for mail, for the rewards of missions, and for a
// fish that can be upgraded.
#pragma once

#include "gamedata/fish_database.h"
#include "model/goods_item.h"
#include "ui/orvel_button.h"

namespace tidewake {

class GameMenuContext;
class WidgetBadge;

// A column with a fixed place for each button, so that no button moves away from under a finger when another one
// appears or disappears. If a wide screen isn't high enough for all places, those that don't fit form a second column
// to the left. The first place always fits, because it shrinks if necessary.
class HudButtonColumn : public OrvelWidget {
public:
    bool TouchIsInZone(const FakeTouch& touch) const override; // true for touches on the second column, too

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
    const FishConfig* _fishConfig = nullptr; // the fish that can be upgraded, or null
    GoodsItem _upgradeCost;
};

}
