// Goods on a reward screen, which know the part of the HUD that they fly to.
#pragma once

#include "model/goods_item.h"
#include "ui/orvel_widget.h"

namespace tidewake {

class GameMenuContext;

class WidgetReward : public OrvelWidget {
public:
    static WidgetReward& Create(GameMenuContext& context, OrvelWidget& rewardWidget, const GoodsItem& goodsItem);

    // Lets the reward fly to the HUD. For a currency, copies of its icon fly. For all other goods, this widget leaves
    // its screen and flies. The callback is called for each icon that arrives, or immediately if nothing can fly.
    void AnimateReward(const std::function<void()>& onAnimationDone);

    GoodsItem Reward;

private:
    GameMenuContext* _gameMenuContext = nullptr;
    OrvelWidget* _rewardWidget = nullptr;
    Weak<SceneObject> _animationTarget;
};

}
