#include "hud/game/game_hud.h"

#include "app/entities/entity_manager.h"
#include "app/session/client_context.h"
#include "app/session/game_context.h"
#include "app/session/game_features.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "common/game_version.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/player_bait_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/announcements/widget_announcement_controller.h"
#include "hud/game/widget_bait_button.h"
#include "hud/game/widget_player_info.h"
#include "hud/indicators/in_game_indicator_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/goods/widget_goods_player.h"
#include "rewards_inventory/rewards/level_up_menu_view.h"

namespace tidewake {

namespace {

const StyleRef GameVersionStyle =
    OrvelStyle::On(OrvelSettings::DefaultStyle(), [](OrvelStyleData& data, const OrvelWidgetState&) {
        data.FontName = OrvelSettings::FontVerySmallLabel;
        data.Alignment = OrvelAlign::BottomRight;
        data.Offset = Vec3{0, -0.25f, -1};
    });

OrvelButton& IconButton(const char* icon, StyleRef style = OrvelSettings::ButtonStyle()) {
    auto& button = OrvelButton::Create(std::move(style));
    button.Add(OrvelIcon::Create(icon)).SetMargin(Fluid(0.1f));
    return button;
}

}

GameHudView& GameHudView::Create(GameMenuContext& context) {
    auto& view = OrvelView::Create<GameHudView>(context.Canvas());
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
    view.FishbookButton->SetSize(Fixed(3));
    auto& topRow =
        Row(*view.PlayerInfo, *view.CashInventory, *view.CoinInventory, OrvelSpacer::Create(), *view.FishbookButton);
    topRow.SetSize(Fixed(3));

    view.FisherScore = &WidgetPlayerFisherScore::Create(context);
    view.FisherScore->SetSize(Fixed(1.5f));
    view.BaitWidget =
        &WidgetBaitButton::Create(context.Game().Features().BaitMultiplier(), player.BaitManager().BaitMultiplier());
    auto& left = Column(OrvelSpacer::Create(Fixed(0.2f)), *view.FisherScore, OrvelSpacer::Create(Fixed(0.4f)),
                        *view.BaitWidget, OrvelSpacer::Create());
    left.SetSize(Fixed(4));

    auto& news = WidgetAnnouncementController::Create(context);
    auto& newsPlace = OrvelSpacer::Create(Fixed(21));
    newsPlace.Add(Column(OrvelSpacer::Create(), news, OrvelSpacer::Create(16)));

    auto& middle = OrvelSpacer::Create();
    middle.Add(Row(left, OrvelSpacer::Create()));
    middle.Add(Row(OrvelSpacer::Create(), newsPlace, OrvelSpacer::Create()));
    view.Add(Column(topRow, OrvelSpacer::Create(Fixed(9)), middle)).SetPadding(Fixed(0.4f));
    view.Add(OrvelLabel::Create(GameVersionStyle, GameVersion::GetGameVersion())).SetMargin(Fixed(0.5f));
    view.BringToFront();
    return view;
}

void GameHudView::SetDepth(float z) {
    PlayerInfo->SetOffset({0, 0, z});
    CashInventory->SetOffset({0, 0, z});
    CoinInventory->SetOffset({0, 0, z});
}

SceneObject* GameHudView::GetGoodsItemInventoryTransform(const GoodsItem& item) const {
    if (item.GoodsType == GoodsType::Bait) return &BaitWidget->Object();
    if (item.GoodsType != GoodsType::Loot) return nullptr;
    if (LootID(item.ID) == LootID::Cash) return &CashInventory->Object();
    OrvelWidget* coins = LootID(item.ID) == LootID::Coin ? CoinInventory->ParticlePivot() : nullptr;
    return coins ? &coins->Object() : nullptr;
}

bool GameHudView::HandleFinger(const FingerRef& finger) {
    BaitWidget->CloseTrayUnless(finger);
    return (HasFocus() && Canvas()->HandleFingerOverlays(finger)) || OrvelView::HandleFinger(finger);
}

GameHudController& GameHudController::Setup(GameMenuContext& context, ClientContext& clientContext) {
    _context = &context;
    _clientContext = &clientContext;
    NewChild<InGameIndicatorManager>(*this).Setup(context);
    _fishCaughtMenuController = &Object().Add<FishCaughtMenuController>().Setup(context);
    _view = &GameHudView::Create(context);
    _view->BaitWidget->BaitButtonClickedEvent.Join(*this, &GameHudController::EquipNextBait);
    _view->BaitWidget->MultiplierSelectedEvent.Join(
        *this, [this](int multiplier) { _clientContext->SendBaitMultiplierRequest(multiplier); });

    GameContext& game = context.Game();
    game.EntityManager().Events().EntityMessageEvent.Join(*this, &GameHudController::OnEntityMessage);
    game.GameplayManager().Events().BoatAddedEvent.Join(*this, [this](BoatEntity& boat) {
        if (boat.IsMaster()) boat.HookReadyEvent.Join(*this, &GameHudController::OnHookReady);
    });
    PlayerBaitEvents& baits = game.Player().BaitManager().Events();
    baits.BaitInventoryChangedEvent.Join(
        *this, [this](const BaitItem& bait, int) { _view->BaitWidget->UpdateBaitCount(bait); });
    baits.BaitMultiplierChangedEvent.Join(
        *this, [this](int multiplier) { _view->BaitWidget->UpdateBaitMultiplier(multiplier); });
    context.Canvas().Push(*_view);
    game.RequestFishBook(); // a catch is new or the largest only beside what was caught before
    std::string scores = LeaderboardHelper::GetFisherScoreLeaderboardID(game);
    for (LeaderboardScope scope : {LeaderboardScope::Global, LeaderboardScope::Friends})
        game.LeaderboardManager().DownloadLeaderboard({scores, scope}, false);
    context.Events.LocationEnteredEvent.Raise(game.GameParameters().GameStageConfig);
    return *this;
}

// While the line is out the bait stays as it is.
void GameHudController::OnEntityMessage(const EntityMessage& message) {
    if (auto* cast = message.As<EMHookCasted>(); cast && cast->Boat->IsMaster())
        return _view->BaitWidget->SetInteractableRecursive(false);
    auto* collected = message.As<EMHookCollected>();
    if (Entity* fish = collected ? collected->Hook->HookedEntity() : nullptr)
        _fishCaughtMenuController->TakeGamePicture(*fish);
    if (collected || message.As<EMLineBreak>()) _view->BaitWidget->SetInteractableRecursive(true);
}

void GameHudController::OnHookReady(HookEntity& hook) {
    _view->BaitWidget->SetBait(_context->Game().Player().BaitManager().Get(hook.Bait().HashedId()), hook.Bait());
}

void GameHudController::EquipNextBait() {
    BoatEntity* boat = _context->Game().GameplayManager().PlayerBoat();
    if (!boat || !boat->Hook()) return;
    auto& baits = _context->Game().Databases().BaitDB().GetConfigs();
    size_t now = 0;
    while (now < baits.size() && baits[now].Id != boat->Hook()->Bait().Id) ++now;
    for (size_t i = 1; i < baits.size(); ++i) {
        const BaitConfig& next = baits[(now + i) % baits.size()];
        if (_context->Game().Player().BaitManager().HasEnoughToCast(next.HashedId()))
            return _clientContext->SendBaitEquip(next.HashedId());
    }
}

void GameHudController::ShowLevelUpMenu(int playerLevel, const GoodsInventory& baseRewards,
                                        const GoodsInventory& vipRewards, std::function<void()> redeem) {
    _view->ResetHUDOffset();
    auto& view = LevelUpMenuView::Create(*_context, playerLevel, baseRewards, vipRewards, std::move(redeem));
    view.DismissEvent.Join(*this, [this, &view, playerLevel] {
        _view->BringToFront();
        _context->Canvas().Close(view);
        GameContext& game = _context->Game();
        if (const GameStageConfig* stage = game.Databases().GameStageDB().GetGameStageConfigUnlockedAtLevel(
                game.GameParameters().GameModeConfig.ID, playerLevel))
            ShowNewLocationUnlockedView(*stage);
    });
    _context->Canvas().Push(view);
}

void GameHudController::ShowNewLocationUnlockedView(const GameStageConfig& gameStageConfig) {
    _context->DoWhenReady([this, &gameStageConfig] {
        auto& view = NewLocationUnlockedView::Create(_context->Canvas(),
                                                     _context->Game().GameParameters().GameModeConfig, gameStageConfig);
        view.GoToLocationButton->AddCallback([this, &gameStageConfig] {
            if (!std::exchange(_connectButtonClicked, true)) _context->Game().ConnectToGameStage(gameStageConfig.Id);
        });
        _context->Canvas().Push(view);
    });
}

}
