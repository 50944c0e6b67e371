#include "economy/activities/activity_details_popup.h"

#include "app/session/game_context.h"
#include "common/localization.h"
#include "economy/activities/activity_widgets.h"
#include "economy/leaderboards/leaderboard_menus.h"
#include "engine/scene.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/menu/menu_constants.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_popup.h"
#include "hud/widgets/widget_timer.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "rewards_inventory/rewards/widget_reward.h"
#include "ui/orvel_icon.h"

namespace tidewake {

namespace {

constexpr float ItemIconWidth = 5, RowPadding = 0.25f; // layout units

StyleRef TextWithMargin(float margin) {
    return MenuStyles::Text({.Font = OrvelSettings::FontSmallParagraph,
                             .Alignment = OrvelAlign::Left,
                             .Color = BLACK,
                             .Margin = {Fixed(margin), OrvelSize::Default()}});
}
// TimerStyle has half the margin because WidgetTimer applies it twice, to itself and to its label.
const StyleRef DescriptionStyle = TextWithMargin(0.5f), TimerStyle = TextWithMargin(0.25f);
const StyleRef ResultBoxStyle = MenuStyles::Box({.Background = Slice9("Slice9/Slice9LadderPositionPrefab")});
const StyleRef LeaderboardBackgroundStyle = MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9WindowContent)});

OrvelWidget& CreateRow(OrvelWidget& icon, OrvelWidget& text) {
    icon.SetSize(Fixed(ItemIconWidth));
    auto& row = Row(icon, text);
    row.SetPadding(Fixed(RowPadding)).SetSize(Fluid(3));
    return row;
}

}

ActivityDetailsPopup& ActivityDetailsPopup::Create(GameMenuContext& context, ActivityRef activity, float dismissDelay) {
    auto& view = OrvelView::Create<ActivityDetailsPopup>(context.Canvas());
    view._context = &context;
    view._activity = std::move(activity);
    view._popup = &view.Add(WidgetPopup::Create(context.Canvas(), "-",
                                                view._activity->Finalized ? WidgetPopup::POPUP_SIZE_MEDIUMBIG
                                                                          : WidgetPopup::POPUP_SIZE_MEDIUM));
    view._popup->AddCloseButton([&view] { view.Dismiss(); });
    double opened = view.Scene().Time().Game;
    view._popup->AddOutsideAction([&view, opened, dismissDelay] {
        if (view.Scene().Time().Game - opened > double(dismissDelay)) view.Dismiss();
    });
    view._layout = &view._popup->Add(Column());
    view.CreateLayout();
    context.Game().ActivityManager().Events().ActivityUpdatedEvent.Join(view, [&view](const ActivityRef& update) {
        if (update->InstanceID != view._activity->InstanceID) return;
        view._activity = update;
        if (update->Finalized) view.CreateLayout();
    });
    return view;
}

void ActivityDetailsPopup::CreateLayout() {
    const ActivityData& activity = *_activity;
    const ActivityConfig& config = *activity.Config;
    _popup->SetTitle(activity.Finalized ? "txt_activityFinalResults" : config.TitleID());
    _widgetsToBeAnimated.clear();
    _layout->Clear();
    int winners = _context->Game().Databases().KeyValueDB().GetContestWinners();
    auto& kind = OrvelIcon::Create(config.IsCoop ? "Icons/iconActivityCoopPrefab" : "Icons/iconActivityPVPPrefab");
    if (activity.Finalized) {
        const char* result = !config.IsCoop                              ? "txt_activityResultPVP"
                             : activity.Progress < activity.TargetAmount ? "txt_activityResultCoopFailed"
                                                                         : "txt_activityResultCoopCompleted";
        auto& box = _layout->Add(OrvelSpacer::Create(ResultBoxStyle, config.IsCoop ? 9.f : 6.f));
        auto& text = OrvelLabel::Create(DescriptionStyle, result, {winners});
        text.SetAlignment(OrvelAlign::Center);
        box.Add(Column(kind, text)).SetPadding(Fixed(0.5f));
        _layout->Add(OrvelSpacer::Create());
    }
    _layout->Add(OrvelSpacer::Create());
    _layout->Add(
        CreateRow(CreateActivityGoal(activity),
                  OrvelLabel::Create(DescriptionStyle, activity.GetDescription(_context->Game().Localization()))));
    if (config.IsCoop) {
        auto& meter = ActivityCoopMeter::Create(activity);
        meter.SetPadding(Fluid(0.2f), Fixed(0)).SetSize(Fixed(2));
        _layout->Add(meter);
    }
    if (!activity.Finalized) {
        _layout->Add(CreateRow(kind, OrvelLabel::Create(DescriptionStyle, config.IsCoop ? "txt_activityLabelCoop"
                                                                                        : "txt_activityLabelPVP")));
        auto& prize = OrvelSpacer::Create();
        prize.SetMargin(Fixed(0.5f));
        if (!activity.Reward.IsEmpty())
            prize.Add(WidgetGoodsHelper::CreateRewardCompact(_context->Game().Databases(), *activity.Reward.begin()));
        _layout->Add(CreateRow(
            prize, OrvelLabel::Create(DescriptionStyle,
                                      config.IsCoop ? "txt_activityLabelCoopReward" : "txt_activityLabelPVPReward",
                                      {winners})));
        auto& timer = WidgetTimer::Create(TimerStyle, _context->Game().Time());
        timer.SetTimeComponentCount(2);
        timer.SetTargetDate(activity.Scheduling.EndDate, "txt_tournamentTimerEnded", "txt_tournamentTimerEndsInValue");
        _layout->Add(CreateRow(OrvelIcon::Create("Icons/iconTimePrefab"), timer));
    }
    auto& heading = _layout->Add(OrvelLabel::Create("txt_activityRanking"));
    heading.SetMargin({Fixed(0.25f), Fixed(1), Fixed(0.25f), Fixed(0.25f)}).SetSize(Fixed(2.75f));
    // A contest's results have space for three players above the reward, or for four without one.
    bool hasReward = !activity.Reward.IsEmpty();
    float height = !activity.Finalized ? 10 : hasReward ? 12.5f : 19;
    auto& ranking = OrvelSpacer::Create(LeaderboardBackgroundStyle, height);
    ranking.Add(WidgetLeaderboard::Create(
        *_context, [activity = _activity](int score) { return activity->FormatScoreForLeaderboard(score); },
        activity.Leaderboard.Handle));
    _layout->Add(ranking);
    if (!activity.Finalized) return;
    if (hasReward) AddReward();
    _layout->Add(OrvelSpacer::Create());
    _layout->Add(OrvelButton::Create("OK"))
        .AddCallback([this] { Dismiss(); })
        .SetSize(Fixed(MenuConstants::ButtonHeight));
}

void ActivityDetailsPopup::AddReward() {
    _context->Events.ActivityResultCompletedEvent.Raise({_context->Canvas().Camera().Middle(), 10.8f, 0});
    auto& rewards = Row(OrvelSpacer::Create());
    for (const GoodsItem& item : _activity->Reward) {
        auto& reward = rewards.Add(WidgetGoodsHelper::CreateReward(*_context, item));
        _widgetsToBeAnimated.push_back(&reward);
        reward.Object().SetScale(0);
        // The callback must not use the popup: when the animation starts, the popup may be closed, with the reward on
        // its way to the HUD.
        Tweens::Scale(reward.Object(), 0.2f, 1).Delay(0.2f).Ease(Ease::OutBack).OnStart([context = _context, &reward] {
            context->Events.RewardRevealedEvent.Raise(reward.Object().WorldPosition());
        });
    }
    rewards.Add(OrvelSpacer::Create());
    rewards.SetSize(Fluid(5.5f));
    _layout->Add(OrvelSpacer::Create());
    _layout->Add(rewards);
}

}
