#include "rewards_inventory/rewards/check_in_reward_menu_view.h"

#include "app/session/game_context.h"
#include "common/localization.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_grid.h"

namespace tidewake {

namespace {

using State = OrvelWidgetState;

constexpr int LAST_STREAK_DAY = 7; // all later days give the same reward

const StyleRef HeadingStyle = MenuStyles::Text({.Font = OrvelSettings::FontHugeLabel,
                                                .Gradient = OrvelSettings::DefaultGradient,
                                                .Margin = OrvelSpacingInfo(Fluid(0.1f))});
const StyleRef DetailsStyle = MenuStyles::Paragraph(OrvelSettings::FontSmallParagraph);
const StyleRef OtherDayStyle = OrvelStyle::On(OrvelSettings::ButtonStyle(), [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor =
        data.PressedBackgroundRendererDescriptor = data.DisabledBackgroundRendererDescriptor =
            Slice9("Slice9/Slice9PrizeBackgroundPrefab", WHITE.WithAlpha(0.4f));
});
const StyleRef CloseButtonNotReadyStyle =
    OrvelStyle::On(OrvelSettings::TransparentStyle(),
                   [](OrvelStyleData& data, const State&) { data.ButtonLabelStyle = DetailsStyle; });
const StyleRef CloseButtonReadyStyle =
    OrvelStyle::On(OrvelSettings::ButtonStyle(),
                   [](OrvelStyleData& data, const State&) { data.ButtonLabelStyle = OrvelSettings::DefaultStyle(); });

}

CheckInRewardMenuView& CheckInRewardMenuView::Create(GameMenuContext& context, const IRewardPresenter::CheckIn& checkIn,
                                                     Redeem redeemDaily, Redeem redeemStreak) {
    auto& view = OrvelView::Create<CheckInRewardMenuView>(context.Canvas());
    view._context = &context;
    view._daily.OnArrival = std::move(redeemDaily);
    view._streak.OnArrival = std::move(redeemStreak);
    auto& popup =
        view.Add(WidgetPopup::Create(context.Canvas(), "txt_checkInRewardTitle", WidgetPopup::POPUP_SIZE_BIG));
    auto& column = popup.Add(OrvelLayout::Create(OrvelDirection::Vertical));
    auto title = [&](const char* text) { column.Add(OrvelLabel::Create(HeadingStyle, text)).SetSize(Fluid(2)); };
    title("txt_checkInStreakRewardTitle");
    column.Add(view.CreateCalendar(checkIn.StreakCount)).SetSize(Fluid(12));
    column.Add(OrvelSpacer::Create(0.6f));
    title("txt_checkInDailyRewardTitle");
    column.Add(OrvelSpacer::Create(0.2f));
    view.AddDailyReward(column, checkIn);
    column.Add(OrvelSpacer::Create(0.5f));
    view._closeButton =
        &popup.AddButton("txt_checkInClaimRewards", [&view] { view.Canvas()->Close(view); }, CloseButtonNotReadyStyle);
    view._closeButton->SetMargin(Fluid(0.25f), OrvelSize::Default()).SetInteractable(false);
    view.CheckCloseButton();
    return view;
}

OrvelWidget& CheckInRewardMenuView::CreateCalendar(int streakCount) {
    const LocalizationManager& texts = _context->Game().Localization();
    auto& calendar = OrvelGrid::Create(4, 2);
    calendar.SetPadding(Fixed(1), OrvelSize::Default());
    for (int day = 1; day <= LAST_STREAK_DAY; ++day) {
        auto reward = _context->Game().Databases().DailyRewardDB().GetStreakReward(day);
        if (!reward || reward->IsEmpty()) continue;
        bool isLast = day == LAST_STREAK_DAY, isToday = day == streakCount || (isLast && streakCount > day);
        calendar.Add(CreateDay(texts.GetString(isLast ? "txt_checkInDayMore" : "txt_checkInDay", {day}), *reward,
                               isToday, _streak));
    }
    return calendar;
}

void CheckInRewardMenuView::AddDailyReward(OrvelWidget& column, const IRewardPresenter::CheckIn& checkIn) {
    const LocalizationManager& texts = _context->Game().Localization();
    const DailyRewardDatabase& table = _context->Game().Databases().DailyRewardDB();
    column.Add(OrvelLabel::Create(DetailsStyle, "txt_checkInDailyRewardDesc", {checkIn.DailyCount}));
    int next = table.GetNextDailyRewardDay(checkIn.DailyCount); // 0 if there is none
    if (next) column.Add(OrvelLabel::Create(DetailsStyle, "txt_checkInNextDailyRewardDesc", {next}));

    bool isToday = !checkIn.DailyReward.IsEmpty();
    std::optional<GoodsInventory> shown = isToday ? checkIn.DailyReward
                                          : next  ? table.GetDailyReward(next)
                                                  : std::nullopt;
    OrvelWidget* row = nullptr;
    if (shown) {
        int day = isToday ? checkIn.DailyCount : next;
        row = &Row(OrvelSpacer::Create(1.5f),
                   CreateDay(texts.GetString("txt_checkInDay", {day}), *shown, isToday, _daily),
                   OrvelSpacer::Create(1.5f));
    } else {
        row = &OrvelLabel::Create(DetailsStyle, "txt_checkInNextDailyRewardMissingDesc");
    }
    column.Add(*row).SetSize(Fluid(6)).SetPadding(Fixed(1), OrvelSize::Default());
}

// Today's rewards are created twice, one over the other: one copy flies to the HUD, the other stays.
OrvelButton& CheckInRewardMenuView::CreateDay(std::string title, const GoodsInventory& goods, bool isClaimable,
                                              Claim& claim) {
    auto& button = OrvelButton::Create(isClaimable ? OrvelSettings::ButtonStyle() : OtherDayStyle);
    button.SetAnimated(isClaimable).SetMargin(Fixed(0.25f));
    auto& column = button.Add(Column(OrvelLabel::Create(MenuStyles::SmallLabel(), std::move(title))));
    column.SetMargin(Fixed(0.1f), Fixed(0.2f));
    for (const GoodsItem& item : goods) {
        auto& place = column.Add(OrvelSpacer::Create(3));
        place.Add(WidgetGoodsHelper::CreateReward(*_context, item));
        if (isClaimable) claim.Widgets.push_back(&place.Add(WidgetGoodsHelper::CreateReward(*_context, item)));
    }
    button.AddCallback([this, &button, &claim] {
        button.SetInteractable(false);
        for (WidgetReward* reward : std::exchange(claim.Widgets, {})) reward->AnimateReward(claim.OnArrival);
        CheckCloseButton();
    });
    return button;
}

void CheckInRewardMenuView::CheckCloseButton() {
    if (!_streak.Widgets.empty() || !_daily.Widgets.empty()) return;
    _closeButton->SetStyle(CloseButtonReadyStyle);
    _closeButton->SetText("OK");
    _closeButton->SetInteractable(true);
}

}
