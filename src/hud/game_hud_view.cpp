#include "hud/game_hud_view.h"

#include "accounts_services/account/widget_player_info.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/game_features.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "app/shell/backend_context.h"
#include "common/game_version.h"
#include "economy/chests/chest_slots_widgets.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "engine/render/renderer.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/fish_book/player_micro_collection.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/chat/widget_comm_channel.h"
#include "hud/hud_order.h"
#include "hud/hud_quick_buttons.h"
#include "hud/menu/game_menu_context.h"
#include "hud/widget_announcement_controller.h"
#include "hud/widget_bait_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widget_hud_menu.h"
#include "hud/widgets/menu_styles.h"
#include "hud/widgets/widget_badge_news.h"
#include "protocol/connection_stats.h"
#include "rewards_inventory/gear/kit_widgets.h"
#include "rewards_inventory/goods/widget_goods_player.h"

namespace tidewake {

namespace {

const StyleRef FootnoteStyle = MenuStyles::Text({.Font = OrvelSettings::FontVerySmallLabel,
                                                 .Alignment = OrvelAlign::BottomRight,
                                                 .Color = WHITE.WithAlpha(0.5f),
                                                 .Offset = Vec3{0, -0.25f, -1}});

// Shows the state of the connection to the game server.
Task ShowNetworkCR(OrvelLabel& label, const ClientContext& client) {
    for (;; co_await RealSeconds(1)) {
        std::string text = client.GetNetworkState();
        if (const ConnectionStats* stats = client.GetNetworkStats()) text += "\n" + stats->ToString();
        label.SetText(text);
    }
}

OrvelButton& IconButton(const char* icon, StyleRef style = OrvelSettings::ButtonStyle()) {
    auto& button = OrvelButton::Create(std::move(style));
    button.Add(OrvelIcon::Create(icon)).SetMargin(Fluid(0.1f));
    return button;
}

// Tapping the button hides its badge until there is more news.
WidgetBadgeNews& AddBadge(OrvelButton& button, WidgetBadgeNews& badge) {
    button.AddCallback([&badge] { badge.SetVisible(false); });
    return button.Add(badge);
}

}

GameHudView& GameHudView::Create(GameMenuContext& context, const std::vector<HudMenuButton>& menuButtons) {
    auto& view = OrvelView::Create<GameHudView>(context.Canvas());
    view._gameplay = &context.Game().GameplayManager();
    PlayerContext& player = context.Game().Player();
    view.PlayerInfo = &WidgetPlayerInfo::Create(context);
    view.PlayerInfo->SetSize(Fixed(8));
    auto counter = [&](LootID loot) {
        auto& made = WidgetGoodsLootPlayer::Create(player, loot);
        made.SetMargin({Fixed(0.25f), Fixed(0.25f), Fixed(0.5f), Fixed(0.2f)}).SetSize(Fixed(7));
        return &made;
    };
    view.CashInventory = counter(LootID::Cash);
    view.CoinInventory = counter(LootID::Coin);
    view.FishbookButton = &IconButton("Icons/iconFishBookPrefab", OrvelSettings::TransparentStyle());
    view.FishbookButton->AddCallback([&view] {
        if (view.IsPauseMenuVisible()) view.HudMenu->Hide();
    });
    view.FishbookButton->SetSize(Fixed(3));
    PlayerMicroCollection& collections = player.MicroCollection();
    AddBadge(*view.FishbookButton,
             WidgetBadgeNews::Create([&collections] { return collections.CanRedeemCollectionRewards() ? "!" : ""; })
                 .Watch(player.FishBook().Events().FishBookUpdatedEvent)
                 .Watch(collections.CollectionUpdatedEvent))
        .Badge()
        .Animate(true);
    view.PauseButton = &IconButton("Icons/iconMenuPrefab");
    auto openMenu = [&view] {
        // The Escape key clicks this button, too. If the bait tray is open, Escape closes only the tray.
        if (!view.BaitWidget->CloseTray()) view.HudMenu->Show();
    };
    view.PauseButton->AddCallback(openMenu).SetSize(Fixed(3));
    auto& topRow = Row(*view.PlayerInfo, *view.CashInventory, *view.CoinInventory, OrvelSpacer::Create(),
                       *view.FishbookButton, OrvelSpacer::Create(Fixed(0.2f)), *view.PauseButton);
    topRow.SetSize(Fixed(3));

    auto& news = WidgetAnnouncementController::Create(context);
    auto& newsPlace = OrvelSpacer::Create(Fixed(21));
    newsPlace.Add(Column(news, OrvelSpacer::Create()));

    auto& middle = OrvelSpacer::Create();
    middle.Add(Row(view.CreateLeftColumn(context), OrvelSpacer::Create(), view.CreateRightColumn(context)));
    middle.Add(Row(OrvelSpacer::Create(), newsPlace, OrvelSpacer::Create()));
    auto& ticker = WidgetCommChannel::Create(context);
    ticker.SetSize(Fixed(26.5f)); // on an upright screen, the ticker ends left of the feedback button
    middle.Add(Row(ticker, OrvelSpacer::Create()));
    auto& activities = OrvelSpacer::Create(Fixed(9));
    activities.SetPadding({Fixed(0.3f), Fixed(0), Fixed(0), Fixed(0)}); // for the lips of the buttons above
    view.ActivityPivot = &activities.Add(OrvelPivot::Create());
    auto& all = view.Add(Column(topRow, activities, middle));
    all.SetPadding(Fixed(0.4f));
    if (!context.Game().GameParameters().GameModeConfig.IsTutorial) {
        view.AvatarsTray = &all.Add(WidgetHudAvatarTray::Create(context));
        constexpr float VERSION_WIDTH = 3;
        view.AvatarsTray->SetMargin({Fixed(0), Fixed(0), Fixed(0), Fixed(VERSION_WIDTH)}).SetSize(Fixed(5));
    } else {
        view.MissionPivot = &all.Add(OrvelPivot::Create());
        view.MissionPivot->SetSize(Fixed(8));
    }
    view.ChatWindow = &view.Add(OrvelPivot::Create({0, 0, HudOrder::Menu})).Add(WidgetChatGameOverlay::Create(context));
    auto footnote = [&view](const std::string& text, float right, float bottom) -> OrvelLabel& {
        auto& label = view.Add(OrvelLabel::Create(FootnoteStyle, text));
        label.SetMargin({Fixed(0.5f), Fixed(bottom), Fixed(0.5f), Fixed(right)});
        return label;
    };
    float lastRow = view.AvatarsTray ? 6 : 9;
    footnote(GameVersion::GetVersionAndBuild(), 0.5f, view.AvatarsTray ? 0.5f : lastRow);
    if (context.Game().Backend().CurrentUser()->HasTag("tester")) {
        // On a tall screen, the text must be above the ticker that shows the room's news.
        float above = view.Canvas()->IsLandscape() ? 0 : 6.5f;
        auto& network = footnote("", 5, lastRow + above); // 5: keeps the text left of the buttons
        network.Start(ShowNetworkCR(network, context.Game().ClientContext()));
    }
    auto& menuPivot = view.Add(OrvelPivot::Create({0, 0, HudOrder::Menu}));
    view.HudMenu = &menuPivot.Add(WidgetHudMenu::Create(context, menuButtons));
    AddBadge(*view.PauseButton, WidgetBadgeNews::Create([&view] {
                                    return view.HudMenu->GetNews();
                                }).Watch(context.Events.BadgeHudMenuVisibilityChangedEvent));
    view.Toasts = &view.Add(OrvelSpacer::Create());
    view.RefreshFront();
    Event<bool>& covered = context.Events.HudMenuVisibilityChangedEvent;
    covered.Join(view, [&view](bool) { view.RefreshFront(); });
    view.ChatWindow->ChatVisibilityChangedEvent.Join(view, [&covered](bool visible) { covered.Raise(visible); });
    return view;
}

OrvelWidget& GameHudView::CreateLeftColumn(GameMenuContext& context) {
    auto& score = WidgetPlayerFisherScore::Create(context);
    score.SetSize(Fixed(1.5f));
    BaitWidget = &WidgetBaitButton::Create(context.Game().Features().BaitMultiplier(),
                                           context.Game().Player().BaitManager().BaitMultiplier());
    GameContext& game = context.Game();
    auto square = [](const char* icon) {
        auto& button = IconButton(icon);
        button.SetConstraint(OrvelConstraint::Square).SetAlignment(OrvelAlign::Left).SetSize(Fixed(4));
        return &button;
    };
    KitButton = square("Icons/iconFishingAttributesPrefab");
    AddBadge(*KitButton, KitInventoryBadgeWidget::Create(game.KitManager(), GoodsType::None));
    auto& column = Column(OrvelSpacer::Create(Fixed(0.2f)), score, OrvelSpacer::Create(Fixed(0.4f)), *KitButton,
                          OrvelSpacer::Create(Fixed(0.2f)));
    if (!game.GameParameters().GameModeConfig.DisablePowerups)
        column.Add(*(PowerUpButton = square("Icons/iconPowerUpPrefab")));
    column.Add(OrvelSpacer::Create(Fixed(0.2f)));
    column.Add(*BaitWidget);
    column.Add(OrvelSpacer::Create());
    column.SetSize(Fixed(4));
    return column;
}

OrvelWidget& GameHudView::CreateRightColumn(GameMenuContext& context) {
    constexpr float BESIDE = 0.25f; // side margins; they make the buttons as wide as a chest slot
    if (context.Game().Databases().KeyValueDB().Get(KeyValue::EnableFeedbackButton, true)) {
        FeedbackButton = &OrvelButton::Create();
        auto& icon = OrvelIcon::Create("Icons/iconSupportPrefab");
        icon.SetSize(Fluid(3));
        FeedbackButton->Add(Column(icon, OrvelLabel::Create("txt_hudFeedbackButtonLabel"))).SetMargin(Fixed(0.2f));
        FeedbackButton->SetMargin(Fixed(BESIDE), Fixed(0)).SetSize(Fixed(4));
    }
    DynamicHudButtons = &OrvelUtil::Create<HudButtonColumn>(OrvelSettings::DefaultStyle());
    DynamicHudButtons->SetMargin(Fixed(BESIDE), Fixed(0));
    auto& column = Column();
    if (context.Game().Features().ChestSlots()) {
        ChestSlots = &column.Add(ChestSlotsWidgets::Create(context));
        column.Add(OrvelSpacer::Create(Fixed(0.5f)));
    }
    column.Add(*DynamicHudButtons);
    if (FeedbackButton) column.Add(*FeedbackButton);
    bool isTutorial = context.Game().GameParameters().GameModeConfig.IsTutorial;
    column.Add(OrvelSpacer::Create(Fixed(isTutorial ? 1.5f : 0.3f))); // the tutorial has the game's version here
    column.SetSize(Fixed(4.5f));
    return column;
}

// On a wide screen, the panels of activities and missions stay as wide as on a tall one.
void GameHudView::LayoutChildsImpl() {
    constexpr float WIDTH = 34;
    float free = ZoneWidth() / Canvas()->Camera().ReferenceRatio - WIDTH;
    for (OrvelPivot* pivot : {ActivityPivot, MissionPivot})
        if (pivot) pivot->SetMargin(Fixed(std::max(0.f, free / 2)), OrvelSize::Default());
    OrvelView::LayoutChildsImpl();
}

// While a fish is on the line, disables the buttons, because touches on them reel in the fish. Also fades out the
// tutorial's mission, which would cover a fish near the sea floor.
void GameHudView::OnLateUpdate() {
    constexpr float SECONDS = 0.15f;
    bool isBusy = HasFishOn();
    OrvelWidget* const resting[] = {KitButton, PowerUpButton, FeedbackButton, DynamicHudButtons};
    for (OrvelWidget* buttons : resting)
        if (buttons && buttons->IsInteractable() == isBusy) buttons->SetInteractableRecursive(!isBusy);
    // Sets the alpha in every frame, because the widget's content may have been replaced by opaque widgets.
    auto fade = [step = Scene().Time().Step / SECONDS](OrvelWidget& widget, float& alpha, float target) {
        if (alpha == 1 && target == 1) return;
        alpha += std::clamp(target - alpha, -step, step);
        SetAlphaBelow(widget.Object(), alpha);
    };
    if (MissionPivot) fade(*MissionPivot, _missionAlpha, isBusy ? 0.f : 1.f);
    // After a cast to the right, the player's boat may be behind the bait button, which can't be used then.
    fade(*BaitWidget, _baitAlpha, BaitWidget->IsInteractable() ? 1.f : 0.4f);
}

void GameHudView::BringToFront() {
    _givesWay = false;
    RefreshFront();
}

void GameHudView::ResetHUDOffset() {
    _givesWay = true;
    RefreshFront();
}

void GameHudView::RefreshFront() {
    bool isInFront = !_givesWay && !Cover();
    Vec3 offset{0, 0, isInFront ? HudOrder::BeforePopups : HudOrder::Hud};
    PlayerInfo->SetOffset(offset);
    CashInventory->SetOffset(offset);
    CoinInventory->SetOffset(offset);
    isInFront ? PauseButton->SetClickTriggerOnEscape() : PauseButton->RemoveClickTrigger();
}

bool GameHudView::IsPauseMenuVisible() const { return HudMenu && HudMenu->IsMenuVisible(); }

OrvelWidget* GameHudView::Cover() const {
    if (IsPauseMenuVisible()) return HudMenu;
    return ChatWindow->IsVisible() ? ChatWindow : nullptr;
}

bool GameHudView::HasFishOn() const {
    const BoatEntity* boat = _gameplay->PlayerBoat();
    return boat && boat->HoldsFish();
}

void GameHudView::SetFishing(bool isFishing) {
    BaitWidget->SetInteractableRecursive(!isFishing);
    if (AvatarsTray) AvatarsTray->SetInteractableRecursive(!isFishing);
}

SceneObject* GameHudView::GetGoodsItemInventoryTransform(const GoodsItem& item) const {
    if (item.GoodsType == GoodsType::Bait) return &BaitWidget->Object();
    if (item.GoodsType == GoodsType::PowerUp && PowerUpButton) return &PowerUpButton->Object();
    if (item.GoodsType != GoodsType::Loot) return nullptr;
    if (LootID(item.ID) == LootID::Cash) return &CashInventory->Object();
    OrvelWidget* coins = LootID(item.ID) == LootID::Coin ? CoinInventory->ParticlePivot() : nullptr;
    return coins ? &coins->Object() : nullptr;
}

bool GameHudView::HandleFinger(const FingerRef& finger) {
    BaitWidget->CloseTrayUnless(finger);
    if (!HasFocus()) return false;
    // An open menu or chat gets all touches, except for those on the fish book's button while the tutorial highlights
    // it.
    bool isLifted = FishbookButton->Object().Layer() == int(OrvelSettings::UILayer::Tutorial);
    if (isLifted && FishbookButton->TouchIsInZone(finger->Touch)) return FishbookButton->HandleFinger(finger);
    if (OrvelWidget* cover = Cover()) return cover->HandleFinger(finger), true;
    if (PauseButton->TouchIsInZone(finger->Touch)) return PauseButton->HandleFinger(finger);
    if (HasFishOn()) return false;
    return Canvas()->HandleFingerOverlays(finger) || DynamicHudButtons->HandleFinger(finger) ||
           OrvelView::HandleFinger(finger);
}

bool GameHudView::HandleScroll(const FingerRef& finger) {
    return HasFocus() && Cover() ? Cover()->HandleScroll(finger) : OrvelView::HandleScroll(finger);
}

}
