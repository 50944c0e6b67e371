#include "rewards_inventory/rewards/reward_menu_view.h"

#include "common/enum_util.h"
#include "common/text_format.h"
#include "engine/motion/tween.h"
#include "fishing/effects/special_fx_bank.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/goods_styles.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

// Creates the place for the rewards: a row for up to three, with a text below, otherwise a grid that scrolls.
static OrvelWidget& CreateHolder(OrvelWidget& parent, int count, const std::string& text) {
    constexpr int GRID_FROM = 4;
    if (count < GRID_FROM) {
        auto& row = OrvelLayout::Create(OrvelDirection::Horizontal);
        row.SetSize(Fluid(2));
        parent.Add(Column(row, OrvelLabel::Create(WidgetPopup::ContentStyle(), text)));
        return row;
    }
    return parent.Add(OrvelViewport::Create())
        .Add(OrvelScroller::Create(OrvelDirection::Vertical, 1))
        .Add(OrvelDynamicGrid::Create(OrvelDirection::Vertical, GRID_FROM, 6));
}

RewardMenuView& RewardMenuView::Create(GameMenuContext& context, const std::string& title,
                                       const GoodsInventory& rewards, std::function<void()> onAnimationFinished) {
    auto& view = OrvelView::Create<RewardMenuView>(context.Canvas());
    auto& popup = view.Add(WidgetPopup::Create(context.Canvas(), title, WidgetPopup::POPUP_SIZE_MEDIUM));
    auto& middle = OrvelSpacer::Create(Fixed(16));
    auto& below = OrvelSpacer::Create();
    popup.Add(Column(OrvelSpacer::Create(), middle, below));
    if (rewards.CountOfGoodsType(GoodsType::License)) // explain what the VIP pass does
        below.Add(OrvelLabel::Create(WidgetPopup::ContentStyle(), "txt_adventurePassDesc")).SetOffset({0, 0.8f, 0});
    // The light and the confetti are behind the rewards. They are raised to the height of a single row of rewards.
    constexpr float RAISED = 2.5f, BEHIND = 0.36f;
    const SpecialFXBank& effects = SpecialFXBank::Instance();
    for (const FXTemplate* effect : {&effects.GoodsShineFX, &effects.ImpactFX[3], &effects.GearUpgradeFX})
        middle.Add(WidgetParticle::Create(effect, {0, RAISED, BEHIND})).Play();
    const GoodsItem* only = rewards.Count() == 1 ? &*rewards.begin() : nullptr;
    bool isOneChest = only && only->GoodsType == GoodsType::Chest && only->Amount == 1;
    std::string text = isOneChest ? WidgetGoodsHelper::GetDescription(context, only->GoodsType, only->ID) : "";
    OrvelWidget& holder = CreateHolder(middle, rewards.Count(), text);
    float delay = 0; // the rewards pop up one after another
    for (const GoodsItem& item : rewards) {
        if (item.Amount <= 0) {
            LogWarning(FormatText("Reward skip since amount is 0. GoodType: {0}, ID: {1}",
                                  {EnumUtil::Name(item.GoodsType), item.ID}));
            continue;
        }
        WidgetReward& reward = WidgetGoodsHelper::CreateReward(context, item);
        // Some goods have no background of their own. A single chest is larger and needs none.
        auto& tile = OrvelSpacer::Create(isOneChest ? OrvelSettings::DefaultStyle() : GoodsBackgroundStyle());
        holder.Add(OrvelSpacer::Create()).Add(tile);
        tile.SetConstraint(OrvelConstraint::Square).SetMargin(Fixed(0.2f));
        if (!isOneChest)
            tile.Add(CreateGoodsLight(Rarity::Legendary)); // covered by goods that have a tile of their own
        tile.Add(reward);
        reward.Object().SetScale(0);
        float size = item.GoodsType == GoodsType::Loot ? 1.35f : 1; // coins and cash have a wide margin
        if (isOneChest) size = 1.7f;
        Tweens::Scale(reward.Object(), 0.3f, size)
            .Ease(Ease::OutBack)
            .Delay(delay += 0.08f)
            .RealTime()
            .OnStart(
                [&context, &reward] { context.Events.RewardRevealedEvent.Raise(reward.Object().WorldPosition()); });
        view._widgetsToBeAnimated.push_back(&reward);
    }
    popup
        .AddButton("OK",
                   [&view, onAnimationFinished = std::move(onAnimationFinished)] {
                       auto flying = std::exchange(view._widgetsToBeAnimated, {});
                       for (WidgetReward* reward : flying) {
                           Tweens::Kill(reward->Object()); // from now on, the flight sets the icon's scale
                           reward->AnimateReward(onAnimationFinished);
                       }
                       if (!flying.empty()) view.Canvas()->Close(view);
                   })
        .SetMargin(Fluid(0.25f), OrvelSize::Default());
    return view;
}

}
