#include "economy/activities/activity_widgets.h"

#include "accounts_services/ads/game_ads_controller.h"
#include "accounts_services/friends/social_manager.h"
#include "app/session/game_context.h"
#include "app/shell/backend_context.h"
#include "common/enum_util.h"
#include "fishing/world/environment_manager.h"
#include "fishing/world/world.h"
#include "gamedata/game_databases.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_avatar_icon.h"
#include "hud/widgets/widget_rarity.h"
#include "hud/widgets/widget_timer.h"
#include "rewards_inventory/goods/widget_goods_helper.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_prefab.h"

#include <ctime>

namespace tidewake {

namespace {

using State = OrvelWidgetState;
constexpr float LeaderboardHeight = 2.8f;
DescriptorRef PaleFrame() { return Slice9("Slice9/Slice9FramePrefab", WHITE.WithAlpha(0.5f)); }

const StyleRef PanelStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.BackgroundRendererDescriptor = data.ButtonBackgroundRendererDescriptor =
        data.PressedBackgroundRendererDescriptor = PaleFrame();
});
const StyleRef TitledBoxStyle = MenuStyles::Box({.Background = PaleFrame(), .Margin = OrvelSpacingInfo(Fixed(0.25f))});
const StyleRef TitleStyle =
    MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Margin = {Fixed(-0.5f), Fixed(0), Fixed(0), Fixed(0)}});
const StyleRef MediumStyle = MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel}),
               VerySmallStyle = MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel}),
               MediumLeftStyle =
                   MenuStyles::Text({.Font = OrvelSettings::FontMediumLabel, .Alignment = OrvelAlign::Left}),
               SmallLeftStyle =
                   MenuStyles::Text({.Font = OrvelSettings::FontSmallLabel, .Alignment = OrvelAlign::Left});
const StyleRef EntryStyle = MenuStyles::Box({.Background = PaleFrame()});
const StyleRef CurrentUserEntryStyle =
    MenuStyles::Box({.Background = Slice9(OrvelSettings::Slice9Background, WHITE.WithAlpha(0.9f)),
                     .BackgroundMargin = OrvelSpacingInfo(Fixed(0.1f))});
const StyleRef MeterStyle = OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const State&) {
    data.FillRendererDescriptor = Slice9(OrvelSettings::Slice9MeterFill, Hex(0x5bbce2));
});

OrvelLayout& CreateTitledBox(const char* title, OrvelWidget& content) {
    auto& box = OrvelLayout::Create(TitledBoxStyle, OrvelDirection::Vertical);
    box.Add(OrvelLabel::Create(TitleStyle, title)).SetAlignment(OrvelAlign::Top).SetSize(Fixed(1));
    box.Add(content);
    box.SetSize(Fluid(6));
    return box;
}

OrvelWidget& CreateWeather(MeteoStatus status, const std::string& text) {
    auto& icon = OrvelIcon::Create("Icons/iconWeather" + std::string(EnumUtil::Name(status)) + "Prefab");
    icon.SetSize(Fluid(2));
    auto& label = OrvelLabel::Create(MenuStyles::SmallLabel(), text);
    label.SetMargin(Fixed(-0.5f), OrvelSize::Default());
    auto& cell = Column(icon, label);
    cell.SetMargin(Fixed(0.7f), Fixed(0.25f));
    return cell;
}

// Returns the hour on the player's clock, such as "1pm".
std::string GetLocalHour(DateTime date) {
    constexpr double HALF_MINUTE = 30; // clocks differ slightly, so 12:59:50 already counts as 1pm
    time_t seconds = date.AddSeconds(HALF_MINUTE).UnixSeconds();
    tm local{};
    localtime_r(&seconds, &local);
    return FormatText("{0}<size=70%>{1}</size>", {(local.tm_hour + 11) % 12 + 1, local.tm_hour < 12 ? "am" : "pm"});
}

float RatioOf(const ActivityData& activity) {
    return activity.TargetAmount ? float(activity.Progress) / float(activity.TargetAmount) : 1;
}

}

ActivityCoopMeter& ActivityCoopMeter::Create(const ActivityData& activity) {
    auto& widget = OrvelUtil::Create<ActivityCoopMeter>(OrvelSettings::DefaultStyle());
    widget._meter = &widget.Add(OrvelMeter::Create(MeterStyle, OrvelDirection::Horizontal, RatioOf(activity)));
    widget._progressLabel = &widget._meter->Add(OrvelLabel::Create(""));
    widget.UpdateValue(activity);
    return widget;
}

void ActivityCoopMeter::UpdateValue(const ActivityData& activity) {
    _progressLabel->SetText(FormatText("{0}/{1}", {activity.Progress, activity.TargetAmount}));
    DOAnimate(*_meter, RatioOf(activity), 0.5f);
}

OrvelWidget& CreateActivityGoal(const ActivityData& activity) {
    if (!activity.Config->SpecificFish || !activity.TargetFish)
        return OrvelIcon::Create(activity.Config->ScoreType == ActivityScoreType::Coins
                                     ? "Icons/iconSellFishAmountPrefab"
                                     : "Icons/iconCatchFishPrefab");
    auto& burst = OrvelIcon::Create("Icons/bannerBurstPrefab");
    burst.Add(OrvelPrefab::Create(activity.TargetFish->GetMenuPrefabPath())).SetMargin(Fixed(0.25f));
    auto& stars = Row(WidgetRarity::Create(activity.TargetFish->Rarity, 0.5f), OrvelSpacer::Create());
    burst.Add(Column(stars, OrvelSpacer::Create(3))).SetZOffset(-0.5f);
    return burst;
}

ActivityPanelView& ActivityPanelView::Create(GameMenuContext& context, ActivityRef activity) {
    auto& panel = OrvelUtil::Create<ActivityPanelView>(PanelStyle);
    panel._context = &context;
    panel._activity = std::move(activity);
    const ActivityConfig& config = *panel._activity->Config;
    panel.SetPadding(Fixed(0.3f));

    auto& badge = OrvelIcon::Create(config.IsCoop ? "Icons/iconActivityCoopPrefab" : "Icons/iconActivityPVPPrefab");
    badge.SetSize(Fluid(3));
    auto& kind = Column(badge, OrvelLabel::Create(MenuStyles::SmallLabel(),
                                                  config.IsCoop ? "txt_activityTypeCOOP" : "txt_activityTypePVP"));
    kind.SetMargin(Fixed(0.2f), Fixed(0)).SetSize(Fluid(5));
    auto& goalText = OrvelLabel::Create(VerySmallStyle, config.ShortTitleID());
    goalText.SetSize(Fixed(1));
    auto& goal = Column(CreateActivityGoal(*panel._activity), goalText);
    goal.SetMargin({Fixed(-0.25f), Fixed(0.25f), Fixed(0.25f), Fixed(0.25f)});
    panel._rewardHolder = &OrvelSpacer::Create();
    panel._timer = &WidgetTimer::Create(MediumLeftStyle, context.Game().Time());
    panel._timer->SetTimeComponentCount(2);
    panel._timer->SetSize(Fluid(2));
    auto& time = Row(OrvelIcon::Create("Icons/iconTimePrefab"), OrvelSpacer::Create(Fixed(0.2f)), *panel._timer);
    time.SetMargin(Fixed(0.5f), Fixed(0)).SetSize(Fluid(5));
    auto& top = Row(kind, CreateTitledBox("txt_activityGoal", goal), OrvelSpacer::Create(),
                    CreateTitledBox("txt_activityPrize", *panel._rewardHolder), time);
    top.SetPadding(Fixed(0.2f)).SetSize(Fluid(2));
    panel._rows = &panel.Add(Column(top));
    // Until somebody is ranked, the panel ends below the goal and the prize, so that it hides less of the sky.
    panel.SetMargin({Fixed(0), Fixed(LeaderboardHeight), Fixed(0), Fixed(0)});
    if (config.IsCoop) {
        panel.AddLeaderboardHolder();
        panel._coopMeter = &panel._leaderboardHolder->Add(ActivityCoopMeter::Create(*panel._activity));
        panel._coopMeter->SetMargin(Fluid(0.2f), Fixed(0.25f));
    }
    panel.ShowPrize();
    panel.RefreshActivityInfo(panel._activity);
    // Ignore empty lists. ShowLeaders requests missing names. If they have already been requested, this event is raised
    // at once, with an empty list, and ShowLeaders would call itself without end.
    context.Game().SocialManager().Events().UsersReceivedEvent.Join(panel, [&panel](const Users& users) {
        if (!users.empty()) panel.ShowLeaders();
    });
    return panel;
}

void ActivityPanelView::RefreshActivityInfo(const ActivityRef& activity) {
    if (activity->InstanceID != InstanceID()) return;
    _activity = activity;
    if (activity->Finalized) ShowPrize();
    _timer->SetTargetDate(activity->Scheduling.EndDate, "txt_tournamentTimerEnded",
                          activity->Finalized ? "txt_tournamentTimerEnded" : "{0}");
    if (_coopMeter) _coopMeter->UpdateValue(*activity);
    ShowLeaders();
}

void ActivityPanelView::ShowPrize() {
    if (_activity->Reward.IsEmpty()) return;
    _rewardHolder->Clear();
    _rewardHolder->Add(WidgetGoodsHelper::CreateRewardCompact(_context->Game().Databases(), *_activity->Reward.begin()))
        .SetMargin({Fixed(0.3f), Fixed(0.6f), Fixed(0.5f), Fixed(0.5f)});
}

void ActivityPanelView::AddLeaderboardHolder() {
    _leaderboardHolder = &_rows->Add(OrvelSpacer::Create(Fixed(LeaderboardHeight)));
    _leaderboardHolder->SetPadding(Fixed(0.2f));
    SetMargin(Fixed(0));
}

// Shows two entries: the leader and the player. If the player leads or isn't ranked, the second entry is the runner-up.
void ActivityPanelView::ShowLeaders() {
    auto& entries = _activity->Leaderboard.Entries;
    if (_coopMeter || entries.empty()) return;
    if (!_leaderboardHolder) AddLeaderboardHolder();
    _leaderboardHolder->Clear();
    auto& row = _leaderboardHolder->Add(Row(CreateEntry(entries[0])));
    const LeaderboardEntry* me = _activity->Leaderboard.Me();
    if (entries.size() > 1)
        row.Add(CreateEntry(me && me->Position > 1 ? *me : entries[1]));
    else
        row.Add(OrvelSpacer::Create());
}

OrvelWidget& ActivityPanelView::CreateEntry(const LeaderboardEntry& entry) {
    GameContext& game = _context->Game();
    std::shared_ptr<User> user =
        entry.IsCurrentUser ? game.Backend().CurrentUser() : game.SocialManager().GetPublicUser(entry.UserID);
    User unknown;
    const User& shown = user ? *user : unknown;
    auto& row =
        OrvelLayout::Create(entry.IsCurrentUser ? CurrentUserEntryStyle : EntryStyle, OrvelDirection::Horizontal);
    row.SetPadding(Fixed(0.2f));
    row.Add(OrvelLabel::Create(VerySmallStyle, std::to_string(entry.Position) + "."));
    row.Add(WidgetAvatarIcon::Create(game.Databases().GearDB(), shown)).SetMargin(Fixed(0.1f)).SetSize(Fluid(1.5f));
    Typed typed{shown.HasInfo() ? shown.PlayerName : entry.UserID};
    auto& name = row.Add(OrvelLabel::Create(VerySmallStyle, typed));
    if (entry.IsCurrentUser) name.SetText("<b>{0}</b>", {typed});
    name.SetWordWrapping(false).SetAlignment(OrvelAlign::Left);
    name.SetMargin({Fixed(0), Fixed(0), Fixed(0.5f), Fixed(0)}).SetSize(Fluid(4));
    row.Add(OrvelLabel::Create(MenuStyles::SmallLabel(), _activity->FormatScore(entry.Score)))
        .SetWordWrapping(false)
        .SetSize(Fluid(3));
    return row;
}

OrvelWidget& ActivityPanelUpcomingView::Create(GameMenuContext& context, const ActivityData& activity,
                                               const ProductConfig* product, std::function<void()> onProductClicked) {
    auto& panel = OrvelSpacer::Create(PanelStyle);
    panel.SetPadding(Fixed(0.3f));
    auto& title = OrvelLabel::Create(MediumStyle, "txt_activityUpcomingTitle");
    title.SetSize(Fixed(2));
    auto& timer = WidgetTimer::Create(SmallLeftStyle, context.Game().Time());
    timer.SetTimeComponentCount(2);
    timer.SetTargetDate(activity.Scheduling.StartDate, "txt_activityUpcomingEndedTimer");
    auto& clock = OrvelIcon::Create("Icons/iconTimePrefab");
    clock.SetAlignment(OrvelAlign::Right);
    auto& time = Row(clock, OrvelSpacer::Create(Fixed(0.3f)), timer);
    time.SetSize(Fluid(2));
    auto& offer = OrvelSpacer::Create(Fixed(4));
    offer.SetPadding(Fixed(0.2f));
    if (product) {
        auto& button = offer.Add(
            OrvelButton::Create(MenuStyles::ShopButton(), WidgetGoodsHelper::GetBuyText(context, false, *product)));
        button.AddCallback(std::move(onProductClicked)).SetMargin(Fluid(0.1f), Fixed(0.2f));
        button.IgnoreTouches(1); // the player may still be tapping the activity panel that was here before
        button.Label()->SetMargin({Fixed(0.2f), Fixed(0.2f), Fixed(3), Fixed(0.3f)});
        auto refresh = [&context, &button, product] {
            button.SetText(WidgetGoodsHelper::GetBuyText(context, false, *product));
        };
        context.Game().Localization().LanguageChangedEvent.Join(button, [refresh](Language) { refresh(); });
        context.Ads().Events().UserEarnedRewardEvent.Join(button, [refresh](const std::string&) { refresh(); });
        button.Add(WidgetGoodsHelper::CreateIcon(context, product->Reward.GoodsType, product->Reward.ID))
            .SetAlignment(OrvelAlign::Left)
            .SetMargin({Fixed(0), Fixed(0.2f), Fixed(0.3f), Fixed(0)});
    }

    EnvironmentManager& environment = context.Game().World().EnvironmentManager();
    auto& weather = OrvelLayout::Create(OrvelDirection::Horizontal);
    auto refresh = [&context, &environment, &weather] {
        weather.Clear();
        weather.Add(CreateWeather(environment.GetCurrentMeteoStatus(), "txt_activityUpcomingWeatherNow"));
        for (int i = 0; i < std::min(2, environment.ForecastCount()); ++i) {
            const WeatherForecast& next = *environment.GetForecast(i);
            weather.Add(CreateWeather(next.MeteoStatus, GetLocalHour(context.Game().Time().OnDevice(next.StartTime))));
        }
    };
    refresh();
    // Wait a frame, because this event is raised just before the forecasts are updated.
    environment.MeteoStatusChangedEvent.Join(weather,
                                             [&weather, refresh](MeteoStatus) { weather.After(NextFrame(), refresh); });
    weather.SetMargin(Fluid(0.05f), Fixed(0)).SetSize(Fluid(2));
    auto& forecast = OrvelLabel::Create(MediumStyle, "txt_activityUpcomingForecastTitle");
    forecast.SetSize(Fixed(2));
    panel.Add(Row(Column(title, time, offer), Column(forecast, weather, OrvelSpacer::Create(Fixed(1)))));
    return panel;
}

}
