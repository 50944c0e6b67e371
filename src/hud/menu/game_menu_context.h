// The root of a game's menus: its canvas, its events, and the controllers of its screens. Popups that can wait queue
// here until the player has time for them.
#pragma once

#include "engine/answer.h"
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

    bool IsSeaCovered() const; // by any screen, the menu or the chat: what they leave of a touch or a key is nobody's
    bool IsReady() const;      // no line is out and nothing lies over the sea
    // As soon as that is so; one after another
    void DoWhenReady(std::function<void()> action) { _actionQueue.push_back(std::move(action)); }
    void DoAfterRewards(std::function<void()> action); // the same, once none waits: what is earned comes first
    // A popup that the player did not ask for takes no touch at first: the finger was busy at sea.
    void ShowUnasked(const std::function<void()>& show);
    // What an answer brings, however late: at once over what is open, and at sea when the line is in. Who asked may
    // have closed his window.
    void ShowAnswer(std::function<void()> show);
    Answer<> Tells(const char* title, const char* message); // so, with a popup to close

protected:
    OrvelCanvas& CreateOrvelCanvas(SystemContext& system) override;

private:
    void OnEntityMessage(const EntityMessage& message);
    void RefreshNoHUD();
    Task UpdateCR();
    Task ShowAnswerCR(std::function<void()> show);

    GameContext* _game = nullptr;
    InputHandler* _input = nullptr;                // the game's own: what no view takes is for the boat
    class PictureCamera* _pictureCamera = nullptr; // of the sea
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
