// The root of a game's menus: its canvas, its events, and the controllers of its screens. Popups that are not urgent
// are queued here until the player is ready for them.
#pragma once

#include "engine/callback.h"
#include "hud/menu/game_menu_events.h"
#include "hud/menu/menu_context.h"

#include <deque>

namespace tidewake {

class EntityMessage;
class GameAdsController;
class GameContext;
class FishBookMenuController;
class FishCaughtMenuController;
class GameHudController;
class GameHudView;
class GameMenuSpecialFXManager;
class IRewardPresenter;
class InventoryGearMenuController;
class KitInventoryMenuController;
class PictureCamera;
class RewardMenuController;
class ShopMenuController;
class ToastNotificationController;
class TutorialMenuContext;

class GameMenuContext : public MenuContext {
public:
    GameMenuContext();
    ~GameMenuContext() override;
    GameMenuContext& Setup(SystemContext& system, GameContext& game, InputHandler& input);

    GameContext& Game() const { return *_game; }
    GameMenuEvents Events;
    class PictureCamera& PictureCamera() const { return *_pictureCamera; }
    GameMenuSpecialFXManager& FXManager() const { return *_fxManager; }
    GameAdsController& Ads() const { return *_ads; }
    TutorialMenuContext& Tutorial() const { return *_tutorial; }
    ShopMenuController& Shop() const { return *_shop; }
    RewardMenuController& Reward() const { return *_reward; }
    IRewardPresenter& RewardPresenter() const { return *_rewardPresenter; }
    FishBookMenuController& FishBookMenu() const { return *_fishBookMenu; }
    FishCaughtMenuController& FishCaughtMenu() const { return *_fishCaughtMenu; }
    InventoryGearMenuController& GearMenu() const { return *_gearMenu; }
    KitInventoryMenuController& KitMenu() const { return *_kitMenu; }
    GameHudView& HudView() const;
    ToastNotificationController& Toasts() const;

    // True if a screen, the menu or the chat covers the sea. Touches and keys that they don't handle are ignored,
    // instead of controlling the boat.
    bool IsSeaCovered() const;
    bool IsReady() const; // true if no line is out and nothing covers the sea
    // Queues an action until IsReady. The actions run one after another.
    void DoWhenReady(std::function<void()> action) { _actionQueue.push_back(std::move(action)); }
    void DoAfterRewards(std::function<void()> action); // like DoWhenReady, but after all rewards have been shown
    bool HasQueuedActions() const { return !_actionQueue.empty(); } // excludes the action that is running
    // Shows a popup that the player did not ask for. It ignores touches at first, because the player may still be
    // tapping to fish.
    void ShowUnasked(const std::function<void()>& show);
    // Shows the result of a request, however late the reply comes. If a screen is open, the result appears over that
    // screen at once; otherwise it waits until IsReady. The screen that sent the request may be closed by then.
    void ShowAnswer(std::function<void()> show);
    // Returns a callback that shows this message with ShowAnswer.
    Callback<> PopupCallback(const char* title, const char* message);

protected:
    OrvelCanvas& CreateOrvelCanvas(SystemContext& system) override;

private:
    void OnEntityMessage(const EntityMessage& message);
    void RefreshNoHUD();
    Task UpdateCR();
    Task ShowAnswerCR(std::function<void()> show);

    GameContext* _game = nullptr;
    InputHandler* _input = nullptr;                // the game's input; a touch controls the boat if no view handles it
    class PictureCamera* _pictureCamera = nullptr; // takes pictures of the sea
    GameMenuSpecialFXManager* _fxManager = nullptr;
    GameAdsController* _ads = nullptr;
    RewardMenuController* _reward = nullptr;
    TutorialMenuContext* _tutorial = nullptr;
    ShopMenuController* _shop = nullptr;
    std::unique_ptr<IRewardPresenter> _rewardPresenter;
    FishBookMenuController* _fishBookMenu = nullptr;
    FishCaughtMenuController* _fishCaughtMenu = nullptr;
    InventoryGearMenuController* _gearMenu = nullptr;
    KitInventoryMenuController* _kitMenu = nullptr;
    GameHudController* _hud = nullptr;
    std::deque<std::function<void()>> _actionQueue;
};

}
