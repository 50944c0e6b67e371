#include "rewards_inventory/rewards/widget_reward.h"

#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"

namespace tidewake {

WidgetReward& WidgetReward::Create(GameMenuContext& context, OrvelWidget& rewardWidget, const GoodsItem& goodsItem) {
    auto& widget = OrvelUtil::Create<WidgetReward>(OrvelSettings::DefaultStyle());
    widget.Reward = goodsItem;
    widget._gameMenuContext = &context;
    widget._rewardWidget = &widget.Add(rewardWidget);
    widget._animationTarget = context.HudView().GetGoodsItemInventoryTransform(goodsItem);
    return widget;
}

void WidgetReward::AnimateReward(const std::function<void()>& onAnimationDone) {
    SceneObject* target = _animationTarget.Live();
    if (!target) return onAnimationDone();
    AnimatedIconSpawnInfo info{.StartPos = _rewardWidget->Object().WorldPosition(),
                               .EndPos = target->WorldPosition(),
                               .OnEndPosReached = {onAnimationDone}};
    RewardMenuController& controller = _gameMenuContext->Reward();
    if (Reward.GoodsType == GoodsType::Loot) {
        info.StartScale = info.EndScale = 1.5f;
        if (!controller.SpawnLoot(LootID(Reward.ID), Reward.Amount, info)) onAnimationDone();
        return;
    }
    info.EndScale = 0.5f;
    info.VelocityMin = -4;
    info.VelocityMax = 4;
    info.PullForce = 80;
    // Stop clipping the reward to the list, which it is about to leave.
    Object().ForEachBelow<OrvelRenderer>(
        [this](OrvelRenderer& drawn) { drawn.SetMaskId(_gameMenuContext->Canvas().MaterialCache(), 0); });
    if (Parent()) Parent()->Remove(*this);
    controller.AnimateGoods(Object(), info, Reward.GoodsType);
}

}
