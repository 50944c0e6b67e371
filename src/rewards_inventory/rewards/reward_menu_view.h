// A popup that shows the goods that the player receives. Its OK button lets them fly to the HUD.
#pragma once

#include "model/goods_inventory.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetReward;

class RewardMenuView : public OrvelView {
public:
    static RewardMenuView& Create(GameMenuContext& context, const std::string& title, const GoodsInventory& rewards,
                                  std::function<void()> onAnimationFinished);

private:
    std::vector<WidgetReward*> _widgetsToBeAnimated;
};

}
