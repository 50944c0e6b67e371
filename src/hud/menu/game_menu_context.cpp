#include "hud/menu/game_menu_context.h"

#include "accounts_services/ads/game_ads_controller.h"
#include "accounts_services/prompts/full_room_notice.h"
#include "accounts_services/prompts/push_permission.h"
#include "accounts_services/prompts/rate_game_manager.h"
#include "accounts_services/prompts/room_invitation.h"
#include "accounts_services/prompts/tracking_permission.h"
#include "accounts_services/prompts/unsaved_warning.h"
#include "app/session/entities/entity_manager.h"
#include "app/session/game_camera_controller.h"
#include "app/session/game_context.h"
#include "app/session/game_features.h"
#include "app/session/gameplay_manager.h"
#include "app/shell/system_context.h"
#include "economy/promos/bait_offer_menu_controller.h"
#include "economy/reward_queue/reward_manager.h"
#include "economy/shop/shop_menu_controller.h"
#include "fishing/boat/boat_entity.h"
#include "fishing/effects/special_fx_bank.h"
#include "hud/fish_hud.h"
#include "hud/game_hud_controller.h"
#include "hud/menu/game_menu_special_fx_manager.h"
#include "hud/menu/menu_sounds.h"
#include "hud/widgets/popups.h"
#include "rewards_inventory/bait/inventory_gear_menu_controller.h"
#include "rewards_inventory/catch/fish_caught_menu_controller.h"
#include "rewards_inventory/catch/picture_camera.h"
#include "rewards_inventory/fish_book/fish_book_menu_controller.h"
#include "rewards_inventory/gear/kit_inventory_menu_controller.h"
#include "rewards_inventory/rewards/menu_reward_presenter.h"
#include "rewards_inventory/rewards/reward_menu_controller.h"
#include "tutorial/tutorial_menu_context.h"

namespace tidewake {

GameMenuContext::GameMenuContext() = default;
GameMenuContext::~GameMenuContext() = default;

// The order matters: each step may use what the earlier ones have created.
GameMenuContext& GameMenuContext::Setup(SystemContext& system, GameContext& game, InputHandler& input) {
    _game = &game;
    _input = &input;
    _pictureCamera = &NewChild<class PictureCamera>(*this).Setup(1u << GameLayer::Gameplay | 1u << GameLayer::Fish);
    SetupContext(system);
    NewChild<GameMenuSoundFXManager>(*this).Setup(system, Events);
    _fxManager = &NewChild<GameMenuSpecialFXManager>(*this).Setup(SpecialFXBank::Instance(), Events);
    Canvas().Events.ViewPoppedEvent.Join(*_fxManager, [this](OrvelView&) { _fxManager->EndImpacts(); });
    _ads = &NewChild<GameAdsController>(*this).Setup(*this, system.RewardedAdManager());
    _reward = &NewChild<RewardMenuController>(*this).Setup(*this);
    _rewardPresenter = std::make_unique<MenuRewardPresenter>(*this);
    _tutorial = &NewChild<TutorialMenuContext>(*this).Setup(*this, system);
    NewChild<RateGameManager>(*this).Setup(*this);
    _shop = &NewChild<ShopMenuController>(*this).Setup(*this);
    PushNotificationsMenuController::MaybeAskForPushNotifications(*this);
    IDFAPermissionPopupController::MaybeAskForPermission(*this);
    _fishBookMenu = &NewChild<FishBookMenuController>(*this).Setup(*this);
    _fishCaughtMenu = &NewChild<FishCaughtMenuController>(*this).Setup(*this);
    _gearMenu = &NewChild<InventoryGearMenuController>(*this).Setup(*this);
    _kitMenu = &NewChild<KitInventoryMenuController>(*this).Setup(*this);
    _hud = &NewChild<GameHudController>(*this);
    // Call Setup only after _hud is set, because listeners to the events that it raises may use _hud.
    _hud->Setup(*this);
    NewChild<FishHudController>(*this).Setup(*this);
    RoomInvitationPrompt::AskWhenInvited(*this);
    FullRoomNotice::ShowIfFriendIsElsewhere(*this);
    NewChild<UnsavedWarning>(*this).Setup(*this);
    NewChild<BaitOfferMenuController>(*this).Setup(*this, NewChild<ScheduledPromoMenuController>(*this).Setup(*this));
    game.EntityManager().Events().EntityMessageEvent.Join(*this, &GameMenuContext::OnEntityMessage);
    Start(UpdateCR());
    return *this;
}

OrvelCanvas& GameMenuContext::CreateOrvelCanvas(SystemContext& system) {
    OrvelCamera& camera = NewChild<OrvelCamera>(*this).Setup(
        OrvelSettings::UICameraCullingMask, OrvelSettings::UIDepth::GameMenu, ClearMode::Depth, system.CameraRect());
    OrvelCanvas& canvas = NewChild<OrvelCanvas>(*this).Setup(&system, OrvelSettings::UILayer::GUI, camera, *_input,
                                                             OrvelSettings::DefaultStyle());
    canvas.Events.ViewPushedEvent.Join(*this, [this](OrvelView&) { RefreshNoHUD(); });
    canvas.Events.ViewPoppedEvent.Join(*this, [this](OrvelView&) { RefreshNoHUD(); });
    return canvas;
}

void GameMenuContext::RefreshNoHUD() {
    if (!_game->Features().NoHUD()) return;
    bool onlyHud = Canvas().Stack().GetDepth() <= 1;
    Canvas().Camera().Camera().LayerMask =
        onlyHud ? OrvelSettings::UICameraNoHUDCullingMask : OrvelSettings::UICameraCullingMask;
}

void GameMenuContext::OnEntityMessage(const EntityMessage& message) {
    auto* cast = message.As<EMHookCasted>();
    bool isOut = cast && cast->Boat->IsMaster();
    if (isOut || message.As<EMHookCollected>() || message.As<EMLineBreak>()) HudView().SetFishing(isOut);
}

GameHudView& GameMenuContext::HudView() const { return _hud->View(); }
ToastNotificationController& GameMenuContext::Toasts() const { return _hud->Toasts(); }

bool GameMenuContext::IsSeaCovered() const { return Canvas().Peek() != &HudView() || HudView().Cover(); }
// Checks HasFishOn, too: a fish that has been landed stays on the hook until the server has counted the catch.
bool GameMenuContext::IsReady() const {
    const BoatEntity* boat = _game->GameplayManager().PlayerBoat();
    return !(boat && boat->IsLineOut()) && !HudView().HasFishOn() && !IsSeaCovered();
}

void GameMenuContext::DoAfterRewards(std::function<void()> action) {
    DoWhenReady([this, action = std::move(action)] {
        if (_game->RewardManager().IsIdle())
            action();
        else
            DoAfterRewards(action);
    });
}

void GameMenuContext::ShowUnasked(const std::function<void()>& show) {
    OrvelView* before = Canvas().Peek();
    show();
    if (Canvas().Peek() != before) _input->IgnoreTouches(0.5f);
}

void GameMenuContext::ShowAnswer(std::function<void()> show) { Start(ShowAnswerCR(std::move(show))); }

Callback<> GameMenuContext::PopupCallback(const char* title, const char* message) {
    auto show = [this, title, message] { MessagePopup::Show(Canvas(), title, message); };
    return {*this, [this, show] { ShowAnswer(show); }};
}

Task GameMenuContext::ShowAnswerCR(std::function<void()> show) {
    // True if a fish was on the line at the last check. In this case, wait for one more check, so that the catch screen
    // can open first.
    bool hadFish = false;
    // Peek() is null while the HUD is being created. A popup shown then would stay hidden behind the HUD.
    co_await Until{[&] {
        return Canvas().Peek() && (IsSeaCovered() || (!std::exchange(hadFish, HudView().HasFishOn()) && IsReady() &&
                                                      !System().MayLeaveSession()));
    }};
    ShowUnasked(show);
}

Task GameMenuContext::UpdateCR() {
    for (bool hadFish = false;; co_await Seconds(0.1f)) {
        if (std::exchange(hadFish, HudView().HasFishOn())) continue; // let the catch be shown first
        if (_actionQueue.empty() || !IsReady()) continue;
        if (System().MayLeaveSession()) continue; // the session, and any popup with it, may end at any moment
        auto action = std::move(_actionQueue.front());
        _actionQueue.pop_front();
        ShowUnasked(action);
    }
}

}
