#include "hud/widget_announcement_controller.h"

#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/inline_sprites.h"
#include "app/shell/system_context.h"
#include "common/game_date_time.h"
#include "economy/activities/activity_manager.h"
#include "economy/reward_queue/reward_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/special_fx_bank.h"
#include "fishing/fish/fish_entity.h"
#include "fishing/fisher/fisher_controller.h"
#include "gamedata/game_databases.h"
#include "hud/game_hud_view.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widget_fish_spawned.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_particle.h"
#include "ui/orvel_extension.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_prefab.h"

#include <set>

namespace tidewake {

namespace {

const StyleRef LocationStyle =
    MenuStyles::Box({.Background = Slice9("Slice9/Slice9DarkWithBorderPrefab", WHITE.WithAlpha(0.6f)),
                     .Padding = OrvelSpacingInfo(Fixed(0.75f)),
                     .Margin = {Fixed(0.4f), Fluid(0.2f), Fluid(0.1f), Fluid(0.1f)}});
const StyleRef PowerUpTitleStyle = MenuStyles::Text({.Font = OrvelSettings::FontVeryBigLabel});

}

WidgetAnnouncementController& WidgetAnnouncementController::Create(GameMenuContext& context) {
    using Self = WidgetAnnouncementController;
    auto& widget = OrvelUtil::Create<Self>(OrvelSettings::DefaultStyle());
    widget.Setup(widget.Object().NewChild("Pivot"), {});
    widget._gameMenuContext = &context;
    widget.SetSize(Fluid(4));
    GameplayEvents& events = context.Game().GameplayManager().Events();
    events.PowerUpActivatedEvent.Join(widget, &Self::OnPowerUpActivated);
    events.SpecialFishSpawnedEvent.Join(widget, &Self::OnSpecialFish);
    context.Game().EntityManager().Events().EntityMessageEvent.Join(widget, &Self::OnEntityMessage);
    ActivityEvents& activities = context.Game().ActivityManager().Events();
    activities.ActivityStartedEvent.Join(widget, [&widget](const ActivityRef& activity) {
        constexpr double RECENTLY = 10; // seconds; players who join later see only the activity's panel
        DateTime now = widget._gameMenuContext->Game().Time().UtcNow();
        if (now.SecondsSince(activity->Scheduling.StartDate) <= RECENTLY)
            widget.OnActivity(*activity, "txt_activityAnnouncementStarted");
    });
    activities.ActivityAlmostEndedEvent.Join(widget, [&widget](const ActivityRef& activity) {
        widget.OnActivity(*activity, "txt_activityAnnouncementAlmostEnded");
    });
    context.Events.LocationEnteredEvent.Join(widget, &Self::OnLocationEntered);
    return widget;
}

void WidgetAnnouncementController::Announce(Banner banner) {
    banner.Widget->SetVisible(false);
    Add(*banner.Widget);
    _widgets.push_back(std::move(banner));
    if (_widgets.size() == 1) Start(ShowCR());
}

Task WidgetAnnouncementController::ShowCR() {
    for (; !_widgets.empty(); _widgets.pop_front()) {
        Banner& banner = _widgets.front();
        SetSize(Fixed(banner.Height));
        co_await NextFrame(); // wait until the banner has been laid out
        co_await banner.Play(*banner.Widget);
        banner.Widget->Destroy();
    }
}

// A wide screen has little space above the fishers' heads. There, a high banner moves to the side of the player's
// fisher and rod, so that it hides neither the face nor the coins of a catch.
void WidgetAnnouncementController::OnLateUpdate() {
    constexpr float LOW = 6;             // a banner up to this height fits above the heads; in layout units
    constexpr float FACE = 2, COINS = 4; // half the widths of a face and of a catch's coins, in world units
    constexpr float RATE = 8;            // the higher it is, the faster the banner moves
    float aside = 0, now = GetOffset().X;
    GameContext& game = _gameMenuContext->Game();
    BoatEntity* boat = game.GameplayManager().PlayerBoat();
    if (boat && Canvas()->IsLandscape() && !_widgets.empty() && _widgets.front().Height > LOW) {
        const GameCameraController& sea = game.GameCamera();
        auto onCanvas = [&](const SceneObject& object) {
            float fromMiddle = (object.WorldPosition().X - sea.Object().WorldPosition().X) / sea.Width();
            return fromMiddle * Canvas()->Camera().ScreenWidth();
        };
        const SceneObject* rod = boat->Fisher() ? boat->Fisher()->RodTip() : nullptr;
        float face = onCanvas(boat->FisherAnchor()), tip = rod ? onCanvas(*rod) : face;
        float left = std::min(face - FACE, tip - COINS), right = std::max(face + FACE, tip + COINS);
        float middle = (left + right) / 2, room = (right - left + ZoneWidth()) / 2;
        // Move the banner to the side that has more space. If the fisher is near the middle, the banner starts behind
        // the fisher's back, and stays there when the fisher turns.
        bool isLeft = std::abs(middle) < COINS ? now < middle : middle > 0;
        if (std::abs(middle) < room) aside = isLeft ? middle - room : middle + room;
    }
    SetOffset({Lerp(now, aside, std::min(1.f, RATE * Scene().Time().Step)), 0, 0});
}

// A banner with a title, a text and a picture. The spacer keeps the picture above the fishers' heads.
static OrvelLayout& Pictured(OrvelWidget& title, OrvelWidget& text, OrvelWidget& picture) {
    title.SetSize(Fluid(1.2f));
    text.SetSize(Fluid(0.8f));
    picture.SetSize(Fluid(3));
    return Column(title, text, picture, OrvelSpacer::Create());
}

Task WidgetAnnouncementController::FadeCR(OrvelWidget& banner, float seconds, std::function<bool()> isOver) {
    constexpr float FadeDuration = 0.3f;
    if (isOver()) co_return; // the activity ended while an earlier banner was shown
    DoFadeChildren(banner, 0, 0);
    banner.SetVisible(true);
    DoFadeChildren(banner, 1, FadeDuration);
    double end = Scene().Time().Game + double(seconds - FadeDuration);
    co_await Until{[&] { return Scene().Time().Game >= end || isOver(); }};
    DoFadeChildren(banner, 0, FadeDuration);
    co_await Seconds(FadeDuration);
}

void WidgetAnnouncementController::OnActivity(const ActivityData& activity, const char* title) {
    auto& burst = OrvelSpacer::Create();
    auto& text =
        OrvelLabel::Create(MenuStyles::SmallLabel(), activity.GetDescription(_gameMenuContext->Game().Localization()));
    auto& banner = Pictured(OrvelLabel::Create(title), text, burst);
    if (activity.Config->SpecificFish && activity.TargetFish)
        burst.Add(OrvelIcon::Create("Icons/bannerBurstPrefab"))
            .Add(OrvelPrefab::Create(activity.TargetFish->GetMenuPrefabPath()))
            .SetMargin(Fixed(1));
    else
        text.SetSize(Fluid(1.6f)); // without a picture, there is space for two lines
    auto isOver = [&known = _gameMenuContext->Game().ActivityManager(), id = activity.InstanceID] {
        // Some activities end early, as soon as the players in the room have reached the goal together.
        return !known.IsActive() || known.GetActivity()->InstanceID != id;
    };
    Announce({&banner, 12, [this, isOver](OrvelWidget& shown) { return FadeCR(shown, 5, isOver); }});
}

void WidgetAnnouncementController::OnLocationEntered(const GameStageConfig& stage) {
    auto& banner = OrvelLayout::Create(LocationStyle, OrvelDirection::Vertical);
    Announce({&banner, FillLocation(banner, stage), [this](OrvelWidget& shown) { return FadeCR(shown); }});
    _gameMenuContext->System().ScreenSizeChangedEvent().Join(banner, [this, &banner, &stage] {
        auto known = std::ranges::find(_widgets, &banner, &Banner::Widget);
        if (known == _widgets.end()) return;
        banner.Clear();
        known->Height = FillLocation(banner, stage);
        if (known == _widgets.begin()) SetSize(Fixed(known->Height));
    });
}

// Returns the height that the banner needs, in layout units.
float WidgetAnnouncementController::FillLocation(OrvelLayout& banner, const GameStageConfig& stage) {
    banner.Add(OrvelLabel::Create(stage.TitleId()));
    float height = 4.5f; // fits above the fishers' heads
    int64_t defence = RoundToWhole(double(stage.FishPowerBoost)),
            sale = RoundToWhole(double((stage.FishValueMult - 1) * 100));
    bool isWide = Canvas()->IsLandscape() && (defence > 0 || sale > 0);
    OrvelLayout& bonuses = isWide ? banner.Add(OrvelLayout::Create(OrvelDirection::Horizontal)) : banner;
    banner.SetMargin(isWide ? OrvelSpacingInfo(Fixed(0.4f), Fixed(0), Fixed(-3), Fixed(-3)) : OrvelSpacingInfo());
    auto addBonus = [&](int64_t bonus, const char* text, const TextArg& shown) {
        if (bonus <= 0) return;
        bonuses.Add(OrvelLabel::Create(MenuStyles::SmallLabel(), text, {shown}))
            .SetMargin(Fixed(0.4f), OrvelSize::Default())
            .SetSize(Fluid(1.2f));
        if (!isWide) height += 1.8f;
    };
    addBonus(defence, "txt_locationInfoBaseFishDefense", InlineSprites::Shield + std::to_string(defence));
    addBonus(sale, "txt_locationInfoBaseSaleMultiplier", sale);
    return height;
}

void WidgetAnnouncementController::OnPowerUpActivated(uint16_t hashedId, const std::string& player) {
    const PowerUpConfig* powerUp = _gameMenuContext->Game().Databases().PowerUpDB().GetConfigByHashedId(hashedId);
    if (!powerUp) return;
    auto& title = OrvelLabel::Create(PowerUpTitleStyle, powerUp->TitleId());
    title.SetMargin(Fixed(2), OrvelSize::Default());
    auto& who = player.empty() ? OrvelLabel::Create("txt_powerUpActivated")
                               : OrvelLabel::Create("txt_powerUpActivatedBy", {Typed{player}});
    auto& effect = WidgetParticle::Create(&SpecialFXBank::Instance().PowerUpActivationFX, {});
    effect.Add(OrvelIcon::Create(powerUp->GetPrefabPath()));
    Announce({&Pictured(title, who, effect), 12, [this](OrvelWidget& shown) { return PowerUpCR(shown); }});
}

Task WidgetAnnouncementController::PowerUpCR(OrvelWidget& banner) {
    _gameMenuContext->Events.PowerUpAnnounceShowEvent.Raise();
    banner.SetVisible(true);
    if (auto* effect = banner.Object().GetBelow<WidgetParticle>()) effect->Play();
    co_await Seconds(3);
}

// Special fish that appear at about the same time are announced together.
void WidgetAnnouncementController::OnSpecialFish(uint16_t hashedId) {
    if (_specialFishAppeared.empty()) Start(SpecialFishCR());
    auto known = std::ranges::find(_specialFishAppeared, hashedId, &std::pair<uint16_t, int>::first);
    if (known == _specialFishAppeared.end())
        _specialFishAppeared.emplace_back(hashedId, 1);
    else
        ++known->second;
}

Task WidgetAnnouncementController::SpecialFishCR() {
    constexpr float LABEL_FIXED_SIZE = 2, ELEMENT_FIXED_SIZE = 7;
    co_await RealSeconds(1);
    co_await Until{[this] { return !_gameMenuContext->IsSeaCovered(); }}; // a screen would hide the banner
    std::set<uint16_t> swimming;                                          // species that are still in the sea
    for (auto* fish : _gameMenuContext->Game().EntityManager().GetEntitiesByType<FishEntity>())
        swimming.insert(fish->Config().HashedId());
    std::erase_if(_specialFishAppeared, [&](auto& kind) { return !swimming.contains(kind.first); });
    if (_specialFishAppeared.empty()) co_return;
    auto& grid = OrvelDynamicGrid::Create(OrvelDirection::Vertical, 3, ELEMENT_FIXED_SIZE);
    int kinds = 0;
    for (auto [id, count] : std::exchange(_specialFishAppeared, {}))
        if (const FishConfig* fish = _gameMenuContext->Game().Databases().FishDB().GetConfigByHashedId(id)) {
            grid.Add(WidgetFishSpawned::Create(*fish, count)).SetMargin(Fixed(1.2f));
            ++kinds;
        }
    if (kinds == 4) grid.SetItemsPerSectionCount(2);
    auto& title = OrvelLabel::Create(kinds > 1 ? "txt_specialFishesSpawnedWidget" : "txt_specialFishSpawnedWidget");
    title.SetSize(Fixed(LABEL_FIXED_SIZE));
    int rows = kinds == 4 ? 2 : (kinds + 2) / 3;
    Announce({&Column(title, grid), LABEL_FIXED_SIZE + ELEMENT_FIXED_SIZE * float(rows), [this](OrvelWidget& shown) {
                  _gameMenuContext->Events.SpecialFishSpawnedEvent.Raise();
                  return FadeCR(shown, 3.6f);
              }});
}

void WidgetAnnouncementController::OnEntityMessage(const EntityMessage& message) {
    auto* caught = message.As<EMFishCollected>();
    if (caught && caught->Boat->IsMaster() && caught->Catch.FishScoreIncrease > 0)
        Start(BetterScoreCR(caught->Catch.FishScoreIncrease));
}

Task WidgetAnnouncementController::BetterScoreCR(int gain) {
    GameMenuContext& menus = *_gameMenuContext;
    co_await Until{[&menus] { // the screens that follow the catch would hide the banner
        return menus.Game().RewardManager().IsIdle() && menus.Canvas().Peek() == &menus.HudView();
    }};
    auto &title = OrvelLabel::Create("Fisher Score improved!"),
         &plus = OrvelLabel::Create(FormatText("{0}+{1}", {InlineSprites::FishScore, gain}));
    title.SetAlignment(OrvelAlign::Bottom);
    plus.SetAlignment(OrvelAlign::Top);
    auto& banner = Column(title, plus, OrvelSpacer::Create());
    banner.SetMargin(Fixed(2), OrvelSize::Default());
    Announce({&banner, 10, [this](OrvelWidget& shown) { return ScoreCR(shown); }});
}

Task WidgetAnnouncementController::ScoreCR(OrvelWidget& banner) {
    constexpr float RISE = 1.5f, SECONDS = 1.25f, FADE = 0.25f;
    co_await Until{[this] { return !_gameMenuContext->IsSeaCovered(); }}; // the menu may have been opened by now
    DoFadeChildren(banner, 0, 0);
    banner.SetVisible(true);
    Tweens::MoveY(banner.Object(), SECONDS, banner.Object().Position().Y + RISE);
    DoFadeChildren(banner, 1, FADE);
    co_await Seconds(SECONDS - FADE);
    DoFadeChildren(banner, 0, FADE);
    co_await Seconds(FADE);
}

}
