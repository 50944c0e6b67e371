// The HUD around the sea: the player's level and money, the buttons that open the menus, and short news. Touches that
// no widget handles control the boat.
#pragma once

#include "model/goods_inventory.h"
#include "ui/orvel_pivot.h"
#include "ui/orvel_view.h"

namespace tidewake {

class ChestSlotsWidgets;
class GameMenuContext;
class GameplayManager;
class OrvelButton;
class WidgetBaitButton;
class WidgetChatGameOverlay;
class WidgetGoodsLootPlayer;
class WidgetHudAvatarTray;
class WidgetHudMenu;
class WidgetPlayerInfo;
struct HudMenuButton;

class GameHudView : public OrvelView {
public:
    static GameHudView& Create(GameMenuContext& context, const std::vector<HudMenuButton>& menuButtons);

    // Returns the part of the HUD that these goods fly to when the player receives them; null if there is none.
    SceneObject* GetGoodsItemInventoryTransform(const GoodsItem& goodsItem) const;

    // BringToFront draws the player's level and money in front of popups, so that players see their rewards arrive
    // there. ResetHUDOffset draws them behind popups, for screens that need the space. While the menu or the chat is
    // open, level and money are always behind it. The back key opens the menu only while level and money are in front.
    void BringToFront();
    void ResetHUDOffset();
    bool IsPauseMenuVisible() const;
    OrvelWidget* Cover() const;      // the open menu or chat, which gets all touches; null if both are closed
    void SetFishing(bool isFishing); // if true, disables the bait button and the avatars
    bool HasFishOn() const;          // if true, touches reel in the fish, except on the menu button

    WidgetPlayerInfo* PlayerInfo = nullptr;
    WidgetGoodsLootPlayer *CashInventory = nullptr, *CoinInventory = nullptr;
    OrvelButton *FishbookButton = nullptr, *PauseButton = nullptr, *KitButton = nullptr;
    OrvelButton *PowerUpButton = nullptr, *FeedbackButton = nullptr; // null if the game data disables them
    WidgetHudMenu* HudMenu = nullptr;
    WidgetBaitButton* BaitWidget = nullptr;
    // Places for the widgets of other controllers. MissionPivot is null outside tutorials.
    OrvelPivot *ActivityPivot = nullptr, *MissionPivot = nullptr;
    OrvelWidget* DynamicHudButtons = nullptr;
    ChestSlotsWidgets* ChestSlots = nullptr;    // null in tutorials
    WidgetHudAvatarTray* AvatarsTray = nullptr; // null in tutorials
    WidgetChatGameOverlay* ChatWindow = nullptr;
    OrvelWidget* Toasts = nullptr; // notices slide in here, in front of the rest

    bool HandleFinger(const FingerRef& finger) override;
    bool HandleScroll(const FingerRef& finger) override;

protected:
    void LayoutChildsImpl() override;
    void OnLateUpdate() override;

private:
    void RefreshFront();
    OrvelWidget& CreateLeftColumn(GameMenuContext& context);
    OrvelWidget& CreateRightColumn(GameMenuContext& context);

    const GameplayManager* _gameplay = nullptr;
    bool _givesWay = false; // if true, popups are drawn in front of the player's level and money
    float _missionAlpha = 1;
    float _baitAlpha = 1;
};

}
