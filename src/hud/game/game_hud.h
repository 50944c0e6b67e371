// What lies around the sea: the player's level and money, the ways to everything the player owns, and short news. What
// no widget takes of a touch is for the boat.
#pragma once

#include "model/goods_inventory.h"
#include "ui/orvel_view.h"

namespace tidewake {

class ClientContext;
class EntityMessage;
class FishBookMenuController;
class FishCaughtMenuController;
class InventoryGearMenuController;
class KitInventoryMenuController;
class GameMenuContext;
class HookEntity;
class ChestSlotsController;
class OrvelButton;
class WidgetBaitButton;
class WidgetChatGameOverlay;
class WidgetHudAvatarTray;
class FriendsMenuController;
class FeedbackMenuController;
class WidgetGoodsLootPlayer;
class WidgetHudMenu;
class WidgetPlayerFisherScore;
class WidgetPlayerInfo;
struct CaughtFish;
struct GameStageConfig;
struct ServerInvitation;

class GameHudController;

class GameHudView : public OrvelView {
public:
    static GameHudView& Create(GameMenuContext& context, GameHudController& controller);

    // Where goods fly to; none for what has no place here.
    SceneObject* GetGoodsItemInventoryTransform(const GoodsItem& goodsItem) const;

    // Level and money stand before all popups, so that rewards can be seen to arrive there. Some screens need the
    // place.
    // Meanwhile the back key opens the menu.
    void BringToFront();
    void ResetHUDOffset();
    bool IsPauseMenuVisible() const;

    WidgetPlayerInfo* PlayerInfo = nullptr;
    WidgetGoodsLootPlayer *CashInventory = nullptr, *CoinInventory = nullptr;
    OrvelButton *FishbookButton = nullptr, *PauseButton = nullptr, *KitButton = nullptr;
    OrvelButton *PowerUpButton = nullptr, *FeedbackButton = nullptr; // not in every game
    WidgetHudMenu* HudMenu = nullptr;
    WidgetPlayerFisherScore* FisherScore = nullptr;
    WidgetBaitButton* BaitWidget = nullptr;
    OrvelPivot *ActivityPivot = nullptr, *ChestPivot = nullptr,
               *MissionPivot = nullptr; // where others put what they show
    OrvelWidget* DynamicHudButtons = nullptr;
    WidgetHudAvatarTray* AvatarsTray = nullptr; // not in tutorials
    WidgetChatGameOverlay* ChatWindow = nullptr;

    bool HandleFinger(const FingerRef& finger) override;

protected:
    void LayoutChildsImpl() override;

private:
    void SetDepth(float z);
    OrvelWidget& CreateLeftColumn(GameMenuContext& context);
    OrvelWidget& CreateRightColumn(const GameMenuContext& context);
};

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context, ClientContext& clientContext);
    GameHudView& View() const { return *_view; }
    FishCaughtMenuController& FishCaughtMenu() const { return *_fishCaughtMenuController; }
    FishBookMenuController& FishBookMenu() const { return *_fishBookMenuController; }
    KitInventoryMenuController& KitMenu() const { return *_kitMenuController; }
    InventoryGearMenuController& GearMenu() const { return *_gearMenuController; }
    OrvelWidget* GetUnlockableChestSlot() const;           // none when there is nothing to unlock
    std::vector<struct HudMenuButton> CreateMenuButtons(); // a way to every menu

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
