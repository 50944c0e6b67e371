#include "rewards_inventory/level_up/player_level_reward_ladder.h"

#include "app/session/game_context.h"
#include "app/session/player_context.h"
#include "economy/levels/player_level_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_scroller.h"
#include "ui/orvel_viewport.h"

namespace tidewake {

namespace {

constexpr int RewardRowMax = 30; // the list shows at most this many levels
constexpr float EntryHeight = 4, EntryWidth = 4;

const StyleRef DescriptionStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph),
               LevelStyle = MenuStyles::Paragraph(OrvelSettings::FontMediumParagraph);
const StyleRef HeaderStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background)});
const StyleRef OwnLevelStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9LadderPositionPrefab", Hex(0xFFC64A))});
const StyleRef VIPEntryStyle =
    OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor =
            data.PressedBackgroundRendererDescriptor = data.DisabledBackgroundRendererDescriptor =
                Slice9("Slice9/Slice9BrownSquaredPrefab", WHITE.WithAlpha(0.25f));
    });

}

PlayerLevelRewardLadderView& PlayerLevelRewardLadderView::Create(GameMenuContext& context, int playerLevel,
                                                                 bool isVIP) {
    auto& view = OrvelView::Create<PlayerLevelRewardLadderView>(context.Canvas());
    view._context = &context;
    view._isVIP = isVIP;
    auto& popup = WidgetPopup::CreateClosable(view, "txt_playerLevelRewardTitle", WidgetPopup::POPUP_SIZE_BIG);

    auto& description = OrvelLabel::Create(DescriptionStyle, "txt_playerLevelRewardDesc");
    description.SetSize(Fixed(4));
    auto& vipHeader = OrvelSpacer::Create(HeaderStyle, EntryWidth);
    auto& pass = vipHeader.Add(OrvelLabel::Create("txt_adventurePass"));
    pass.SetGradientColor(OrvelSettings::DefaultGradient).SetMargin(Fixed(0.5f), OrvelSize::Default());
    auto& header = Row(OrvelSpacer::Create(), OrvelSpacer::Create(EntryWidth), vipHeader);
    header.SetMargin(Fixed(0.4f), OrvelSize::Default()).SetSize(Fixed(3));
    auto& viewport = OrvelViewport::Create();
    viewport.SetSize(Fluid(8));
    auto& list = viewport.Add(OrvelScroller::Create(OrvelDirection::Vertical, 1));
    popup.Add(Column(description, header, viewport));

    const PlayerLevelManager& levels = context.Game().Player().LevelManager();
    auto exists = [&levels](int level) { return levels.GetBaseLevelUpReward(level).has_value(); };
    int level = std::max(2, playerLevel - RewardRowMax / 2), end = level + RewardRowMax;
    auto more = [&list] { list.Add(OrvelLabel::Create(LevelStyle, "...")).SetSize(Fixed(2)); };
    if (level > 2) more();
    for (; level < end && exists(level); ++level) {
        OrvelWidget& row = list.Add(view.CreateRow(level));
        if (level != playerLevel) continue;
        row.SetStyle(OwnLevelStyle);
        list.ScrollToOverTime(row, OrvelScrollerScrollBehavior::Middle, 0.25f);
    }
    if (exists(level)) more();
    return view;
}

OrvelWidget& PlayerLevelRewardLadderView::CreateRow(int level) {
    const PlayerLevelManager& levels = _context->Game().Player().LevelManager();
    auto& base = Row();
    base.SetSize(Fluid(EntryWidth));
    AddRewards(base, levels.GetBaseLevelUpReward(level));
    auto& row = Row(OrvelLabel::Create(LevelStyle, std::to_string(level)), base,
                    CreateVIPCell(levels.GetVIPLevelUpReward(level)));
    row.SetSize(Fixed(EntryHeight));
    return row;
}

// If the player has no VIP pass, the rewards in this cell are pale.
OrvelWidget& PlayerLevelRewardLadderView::CreateVIPCell(const std::optional<GoodsInventory>& goods) {
    auto& cell = OrvelButton::Create(VIPEntryStyle);
    cell.SetSize(Fluid(EntryWidth));
    auto& row = cell.Add(Row());
    cell.SetInteractable(AddRewards(row, goods) > 0);
    row.SetInteractableRecursive(_isVIP);
    return cell;
}

int PlayerLevelRewardLadderView::AddRewards(OrvelWidget& cell, const std::optional<GoodsInventory>& goods) {
    int count = 0;
    for (const GoodsItem& item : goods.value_or(GoodsInventory())) {
        if (item.Amount <= 0) continue;
        cell.Add(WidgetGoodsHelper::CreateReward(*_context, item)).SetMargin(OrvelSize::Default(), Fixed(0.25f));
        ++count;
    }
    return count;
}

void PlayerLevelRewardLadderController::ShowRewardLadder(GameMenuContext& context) {
    GameContext& game = context.Game();
    context.Canvas().Push(
        PlayerLevelRewardLadderView::Create(context, game.Player().LevelManager().GetLevel(), game.IsVIP()));
}

}
