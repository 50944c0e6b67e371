// Puts the HUD together, opens what its buttons lead to, and shows what happens to the player meanwhile.
#pragma once

#include "hud/game_hud_view.h"

namespace tidewake {

class ChestSlotsController;
class ClientContext;
class EntityMessage;
class FeedbackMenuController;
class FishBookMenuController;
class FishCaughtMenuController;
class FriendsMenuController;
class GameMenuContext;
class HookEntity;
class InventoryGearMenuController;
class KitInventoryMenuController;
struct GameStageConfig;
struct ServerInvitation;

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context, ClientContext& clientContext);
    GameHudView& View() const { return *_view; }
    FishCaughtMenuController& FishCaughtMenu() const { return *_fishCaughtMenuController; }
    FishBookMenuController& FishBookMenu() const { return *_fishBookMenuController; }
    KitInventoryMenuController& KitMenu() const { return *_kitMenuController; }
    InventoryGearMenuController& GearMenu() const { return *_gearMenuController; }
    OrvelWidget* GetUnlockableChestSlot() const; // none when there is nothing to unlock

    void ShowLevelUpMenu(int playerLevel, std::function<bool()> isVIP, const GoodsInventory& baseRewards,
                         const GoodsInventory& vipRewards, std::function<void()> redeem);
    void ShowNewLocationUnlockedView(const GameStageConfig& gameStageConfig); // when the player has time for it

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnHookReady(HookEntity& hook);
    void OnOutOfBait();
    void OnInvitation(const ServerInvitation& invitation); // into another room
    void SetFishing(bool isFishing);

    GameMenuContext* _context = nullptr;
    ClientContext* _clientContext = nullptr;
    GameHudView* _view = nullptr;
    FishBookMenuController* _fishBookMenuController = nullptr;
    FishCaughtMenuController* _fishCaughtMenuController = nullptr;
    FeedbackMenuController* _feedbackMenuController = nullptr;
    InventoryGearMenuController* _gearMenuController = nullptr;
    KitInventoryMenuController* _kitMenuController = nullptr;
    FriendsMenuController* _friendsMenuController = nullptr;
    ChestSlotsController* _chestSlotsController = nullptr; // not in every game mode
    bool _connectButtonClicked = false;
};

}
