#include "hud/game_hud_controller.h"

#include "accounts_services/account/user_account_menu.h"
#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/friends/friends_menu.h"
#include "accounts_services/prompts/push_permission.h"
#include "accounts_services/prompts/tracking_permission.h"
#include "app/notices/server_invite_manager.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "app/shell/system_context.h"
#include "economy/activities/activity_panel_controller.h"
#include "economy/chests/chest_slots_controller.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/leaderboards/fisher_score_widgets.h"
#include "economy/leaderboards/leaderboard_manager.h"
#include "economy/leaderboards/leaderboard_menus.h"
#include "economy/missions/mission_menu.h"
#include "economy/shop/player_shop_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_databases.h"
#include "gamedata/game_parameters.h"
#include "hud/boat_hud.h"
#include "hud/chat/widget_chat_game_overlay.h"
#include "hud/hud_menu_buttons.h"
#include "hud/hud_quick_buttons.h"
#include "hud/in_game_indicator_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/settings/feedback_menu.h"
#include "hud/stages/new_location_unlocked_view.h"
#include "hud/widget_bait_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widget_hud_menu.h"
#include "hud/widgets/popups.h"
#include "hud/widgets/toast_notifications.h"
#include "rewards_inventory/bait/inventory_gear_menu_controller.h"
#include "rewards_inventory/bait/missing_goods_popups.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"
#include "rewards_inventory/level_up/level_up_menu_view.h"
#include "tutorial/player_tutorial_manager.h"

namespace tidewake {

GameHudController& GameHudController::Setup(GameMenuContext& context, ClientContext& clientContext) {
    _context = &context;
    _clientContext = &clientContext;
    NewChild<InGameIndicatorManager>(*this).Setup(context);
    PushNotificationsMenuController::MaybeAskForPushNotifications(context);
    IDFAPermissionPopupController::MaybeAskForPermission(context);
    _fishBookMenuController = &Object().Add<FishBookMenuController>().Setup(context);
    _fishCaughtMenuController = &Object().Add<FishCaughtMenuController>().Setup(context);
    _feedbackMenuController = &Object().Add<FeedbackMenuController>().Setup(context);
    _gearMenuController = &Object().Add<InventoryGearMenuController>().Setup(context);
    _kitMenuController = &Object().Add<KitInventoryMenuController>().Setup(context);
    _view = &GameHudView::Create(context, CreateMenuButtons(context));
    _view->KitButton->AddCallback([this] { _kitMenuController->ShowChooseKitTypeMenu(); });
    if (_view->PowerUpButton)
        _view->PowerUpButton->AddCallback([this] { _gearMenuController->ShowPowerUpInventory(); });
    if (_view->FeedbackButton)
        _view->FeedbackButton->AddCallback([this] { _feedbackMenuController->ShowFeedbackMenu(); });
    _view->FishbookButton->AddCallback([this] { _fishBookMenuController->ShowFishBookMenu(); });
    _view->FisherScore->Button->AddCallback([this] { LeaderboardFishScoreView::Show(*_context); });
    _view->PlayerInfo->Button->AddCallback([this] { _context->Canvas().Push(UserAccountMenuView::Create(*_context)); });
    auto makeRoom = [this](bool visible) { visible ? _view->ResetHUDOffset() : _view->BringToFront(); };
    context.Events.HudMenuVisibilityChangedEvent.Join(*this, makeRoom);
    _view->ChatWindow->ChatVisibilityChangedEvent.Join(*this, makeRoom);
    _friendsMenuController = &Object().Add<FriendsMenuController>().Setup(context);
    if (_view->AvatarsTray) {
        _view->AvatarsTray->FriendButton->AddCallback([this] { _friendsMenuController->ShowFriendList(); });
        _view->AvatarsTray->ClientAvatarClickedEvent.Join(*this, [this](const ClientInfo& client) {
            GameContext& game = _context->Game();
            if (client.ClientID == game.ClientId()) _kitMenuController->ShowChooseKitTypeMenu();
            if (auto* boat = game.EntityManager().Find<BoatEntity>(client.Config.BoatEntityID))
                game.GameplayManager().FollowBoat(boat);
        });
    }
    _view->BaitWidget->BaitButtonClickedEvent.Join(*this, [this] { _gearMenuController->ShowBaitInventory(); });
    _view->BaitWidget->MultiplierSelectedEvent.Join(
        *this, [this](int multiplier) { _clientContext->SendBaitMultiplierRequest(multiplier); });

    GameContext& game = context.Game();
    game.EntityManager().Events().EntityMessageEvent.Join(*this, &GameHudController::OnEntityMessage);
    game.GameplayManager().Events().BoatAddedEvent.Join(*this, [this](BoatEntity& boat) {
        if (boat.IsMaster()) boat.HookReadyEvent.Join(*this, &GameHudController::OnHookReady);
    });
    game.GameplayManager().Events().OutOfBaitEvent.Join(*this, &GameHudController::OnOutOfBait);
    PlayerBaitEvents& baits = game.Player().BaitManager().Events();
    baits.BaitInventoryChangedEvent.Join(
        *this, [this](const BaitItem& bait, int) { _view->BaitWidget->UpdateBaitCount(bait); });
    baits.BaitMultiplierChangedEvent.Join(
        *this, [this](int multiplier) { _view->BaitWidget->UpdateBaitMultiplier(multiplier); });
    auto updateBadges = [this] { _view->HudMenu->UpdateBadges(); };
    game.MissionManager().MissionsUpdatedEvent.Join(*this,
                                                    [updateBadges](const std::vector<Mission*>&) { updateBadges(); });
    PlayerShopEvents& shop = game.Player().ShopManager().Events();
    shop.GearOfferUpdatedEvent.Join(*this, updateBadges);
    shop.GearOfferSeenEvent.Join(*this, updateBadges);
    context.Canvas().Push(*_view);
    NewChild<BoatHudController>(*this).Setup(context);
    NewChild<HudQuickButtons>(*this).Setup(context, *_view->DynamicHudButtons);
    if (_view->ChestPivot)
        _chestSlotsController = &Object().Add<ChestSlotsController>().Setup(context, *_view->ChestPivot);
    NewChild<ActivityPanelController>(*this).Setup(context, *_view->ActivityPivot, _chestSlotsController);
    auto& toasts = NewChild<ToastNotificationController>(*this).Setup(context, *_view->Toasts);
    NewChild<ToastNotificationMissionController>(*this).Setup(context, toasts);
    std::string scores = LeaderboardHelper::GetFisherScoreLeaderboardID(game);
    for (LeaderboardScope scope : {LeaderboardScope::Global, LeaderboardScope::Friends})
        game.LeaderboardManager().DownloadLeaderboard({scores, scope}, false);
    context.Events.LocationEnteredEvent.Raise(game.GameParameters().GameStageConfig);
    context.System().ServerInviteManager().ServerInvitationReceivedEvent.Join(*this, &GameHudController::OnInvitation);
    return *this;
}

// While the line is out the bait stays as it is.
void GameHudController::OnEntityMessage(const EntityMessage& message) {
    if (auto* cast = message.As<EMHookCasted>(); cast && cast->Boat->IsMaster()) return SetFishing(true);
    auto* collected = message.As<EMHookCollected>();
    if (Entity* fish = collected ? collected->Hook->HookedEntity() : nullptr)
        _fishCaughtMenuController->TakeGamePicture(*fish);
    if (collected || message.As<EMLineBreak>()) SetFishing(false);
}

OrvelWidget* GameHudController::GetUnlockableChestSlot() const {
    return _chestSlotsController ? _chestSlotsController->GetUnlockableChestSlot() : nullptr;
}

void GameHudController::SetFishing(bool isFishing) {
    _view->BaitWidget->SetInteractableRecursive(!isFishing);
    if (_view->AvatarsTray) _view->AvatarsTray->SetInteractableRecursive(!isFishing);
}

void GameHudController::OnHookReady(HookEntity& hook) {
    _view->BaitWidget->SetBait(_context->Game().Player().BaitManager().Get(hook.Bait().HashedId()), hook.Bait());
}

void GameHudController::OnInvitation(const ServerInvitation& invitation) {
    _context->DoWhenReady([this, invitation] {
        GameContext& game = _context->Game();
        auto join = [&game, invitation] {
            if (!invitation.JoinRoomId.empty())
                game.ConnectToRoom(invitation.JoinRoomId);
            else if (!invitation.JoinGameStageId.empty())
                game.ConnectToGameStage(invitation.JoinGameStageId);
            game.System().ServerInviteManager().ClearInvitation();
        };
        auto& popup = ConfirmationPopup::Show(
            _context->Canvas(), "txt_joinServerInviteTitle", "txt_joinServerInviteDescriptionNoDetails",
            "txt_joinServerInviteCancelLabel", {}, "txt_joinServerInviteConfirmLabel", join);
        auto close = [this, &popup] { _context->Canvas().Close(popup); };
        popup.Popup().AddCloseButton(close);
        popup.Popup().AddOutsideAction(close);
        if (invitation.LocationGameStageId.empty()) return;
        const GameStageConfig* stage =
            game.Databases().GameStageDB().GetGameStageConfig(invitation.LocationGameStageId);
        if (!stage) return;
        std::string place = game.Localization().GetString(stage->TitleId());
        if (invitation.FromPlayerName.empty())
            popup.SetMessageText("txt_joinServerInviteDescription", {place});
        else
            popup.SetMessageText("txt_joinServerInviteDescriptionWithPlayerName",
                                 {Typed{invitation.FromPlayerName}, place});
    });
}

void GameHudController::OnOutOfBait() {
    GameContext& game = _context->Game();
    const BoatEntity* boat = game.GameplayManager().PlayerBoat();
    if (!game.Player().TutorialManager().IsCompleted(TutorialID::Bait) || !boat || !boat->Hook()) return;
    uint16_t bait = boat->Hook()->Bait().HashedId();
    const ProductDatabase& products = game.Databases().ProductDB();
    ProductDatabase::Products offers;
    for (ProductGroupID group : {ProductGroupID::BaitSpecialOffer, ProductGroupID::SecondOffer})
        for (const ProductConfig* product : products.GetConfigByGroupID(group))
            if (product->Reward.ID == bait) offers.push_back(product);
    if (auto* plain = products.GetConfigByRewardGoodsTypeAndID(GoodsType::Bait, bait)) offers.push_back(plain);
    if (offers.empty()) return;
    auto& popup = OutOfBaitPopup::Create(*_context, offers);
    popup.BuyEvent.Join(*this, [this](const ProductConfig& product, WidgetReward& reward) {
        _context->Shop().BuyProduct(product, &reward);
    });
    popup.GetMoreButton->AddCallback([this, &popup] {
        _context->Canvas().Close(popup);
        _context->Shop().Show(ShopTab::Bait);
    });
    _context->Canvas().Push(popup);
}

void GameHudController::ShowLevelUpMenu(int playerLevel, std::function<bool()> isVIP, const GoodsInventory& baseRewards,
                                        const GoodsInventory& vipRewards, std::function<void()> redeem) {
    _view->ResetHUDOffset();
    auto& view =
        LevelUpMenuView::Create(*_context, playerLevel, baseRewards, vipRewards, std::move(isVIP), std::move(redeem));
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
