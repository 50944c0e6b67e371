#include "hud/game_hud_controller.h"

#include "accounts_services/account/user_account_menu.h"
#include "accounts_services/account/widget_player_info.h"
#include "accounts_services/friends/friends_menu.h"
#include "app/session/client_context.h"
#include "app/session/clients_manager.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_context.h"
#include "app/session/gameplay_manager.h"
#include "app/session/player_context.h"
#include "economy/activities/activity_panel_controller.h"
#include "economy/chests/chest_slots_controller.h"
#include "economy/goods/player_bait_manager.h"
#include "economy/missions/mission_menu.h"
#include "economy/shop/player_shop_manager.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/hook/hook_entity.h"
#include "gamedata/game_parameters.h"
#include "hud/boat_hud.h"
#include "hud/hud_menu_buttons.h"
#include "hud/hud_quick_buttons.h"
#include "hud/in_game_indicator_manager.h"
#include "hud/menu/game_menu_context.h"
#include "hud/settings/feedback_menu.h"
#include "hud/widget_bait_button.h"
#include "hud/widget_hud_avatar_tray.h"
#include "hud/widget_hud_menu.h"
#include "hud/widgets/toast_notifications.h"
#include "rewards_inventory/bait/inventory_gear_menu_controller.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"

namespace tidewake {

GameHudController& GameHudController::Setup(GameMenuContext& context) {
    NewChild<InGameIndicatorManager>(*this).Setup(context);
    _view = &GameHudView::Create(context, CreateMenuButtons(context));
    ConnectButtons(context);
    ShowChanges(context.Game());
    context.Canvas().Push(*_view);
    NewChild<BoatHudController>(*this).Setup(context);
    NewChild<HudQuickButtons>(*this).Setup(context, *_view->DynamicHudButtons);
    ChestSlotsController* chestSlots = nullptr;
    if (_view->ChestSlots) chestSlots = &Object().Add<ChestSlotsController>().Setup(context, *_view->ChestSlots);
    NewChild<ActivityPanelController>(*this).Setup(context, *_view->ActivityPivot, chestSlots);
    _toasts = &NewChild<ToastNotificationController>(*this).Setup(context, *_view->Toasts);
    NewChild<ToastNotificationMissionController>(*this).Setup(context, *_toasts);
    context.Events.LocationEnteredEvent.Raise(context.Game().GameParameters().GameStageConfig);
    return *this;
}

void GameHudController::ConnectButtons(GameMenuContext& context) {
    _view->KitButton->AddCallback([&context] { context.KitMenu().ShowChooseKitTypeMenu(); });
    if (_view->PowerUpButton)
        _view->PowerUpButton->AddCallback([&context] { context.GearMenu().ShowPowerUpInventory(); });
    if (_view->FeedbackButton) {
        auto& feedback = Object().Add<FeedbackMenuController>().Setup(context);
        _view->FeedbackButton->AddCallback([&feedback] { feedback.ShowFeedbackMenu(); });
    }
    _view->FishbookButton->AddCallback([&context] { context.FishBookMenu().ShowFishBookMenu(); });
    _view->PlayerInfo->Button->AddCallback([&context] { context.Canvas().Push(UserAccountMenuView::Create(context)); });
    // Needed even in tutorials, because it handles the links that add a friend.
    auto& friends = Object().Add<FriendsMenuController>().Setup(context);
    if (_view->AvatarsTray) {
        _view->AvatarsTray->FriendButton->AddCallback([&friends] { friends.ShowFriendList(); });
        _view->AvatarsTray->ClientAvatarClickedEvent.Join(*this, [&context](const ClientInfo& client) {
            GameContext& game = context.Game();
            if (client.ClientID == game.ClientId()) context.KitMenu().ShowChooseKitTypeMenu();
            if (auto* boat = game.EntityManager().Find<BoatEntity>(client.Config.BoatEntityID))
                game.GameplayManager().FollowBoat(boat);
        });
    }
    _view->BaitWidget->BaitButtonClickedEvent.Join(*this, [&context] { context.GearMenu().ShowBaitInventory(); });
    _view->BaitWidget->MultiplierSelectedEvent.Join(
        *this, [&context](int multiplier) { context.Game().ClientContext().SendBaitMultiplierRequest(multiplier); });
}

void GameHudController::ShowChanges(GameContext& game) {
    PlayerBaitManager& baits = game.Player().BaitManager();
    game.GameplayManager().Events().BoatAddedEvent.Join(*this, [this, &baits](BoatEntity& boat) {
        if (boat.IsMaster())
            boat.HookReadyEvent.Join(*this, [this, &baits](HookEntity& hook) {
                _view->BaitWidget->SetBait(baits.Get(hook.Bait().HashedId()), hook.Bait());
            });
    });
    baits.Events().BaitInventoryChangedEvent.Join(
        *this, [this](const BaitItem& bait, int) { _view->BaitWidget->UpdateBaitCount(bait); });
    baits.Events().BaitMultiplierChangedEvent.Join(
        *this, [this](int multiplier) { _view->BaitWidget->UpdateBaitMultiplier(multiplier); });
    auto updateBadges = [this] { _view->HudMenu->UpdateBadges(); };
    game.MissionManager().MissionsUpdatedEvent.Join(*this,
                                                    [updateBadges](const std::vector<Mission*>&) { updateBadges(); });
    PlayerShopEvents& shop = game.Player().ShopManager().Events();
    shop.GearOfferUpdatedEvent.Join(*this, updateBadges);
    shop.GearOfferSeenEvent.Join(*this, updateBadges);
}

}
