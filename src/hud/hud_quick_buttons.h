// Buttons beside the sea that are there only while they have something to offer: messages, rewards of missions, a fish
// to raise.
#pragma once

#include "gamedata/fish_database.h"
#include "model/goods_item.h"
#include "ui/orvel_button.h"

namespace tidewake {

class GameMenuContext;
class WidgetBadge;

// A column. On a wide screen, where it is too low for them, its buttons stand side by side to the left of it.
class HudButtonColumn : public OrvelWidget {
public:
    bool TouchIsInZone(const FakeTouch& touch) const override; // of its buttons, wherever they stand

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
        OrvelButton* Button = nullptr;
        WidgetBadge* Badge = nullptr;
    };
    void Show(CountButton& place, int count, const char* icon, float size, std::function<void()> onClick);

    GameMenuContext* _context = nullptr;
    OrvelWidget* _column = nullptr;
    CountButton _inbox, _missions;
    OrvelButton* _upgradeFishButton = nullptr;
    const FishConfig* _fishConfig = nullptr; // that can be raised
    GoodsItem _upgradeCost;
};

}
