// What lies around the sea: the player's level and money, the ways to everything the player owns, and short news. What
// no widget takes of a touch is for the boat.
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

    // Where goods fly to; none for what has no place here.
    SceneObject* GetGoodsItemInventoryTransform(const GoodsItem& goodsItem) const;

    // Level and money stand before all popups, so that rewards can be seen to arrive there, and the back key opens the
    // menu. Some screens need the place, and so do the menu and the chat while they are open.
    void BringToFront();
    void ResetHUDOffset();
    bool IsPauseMenuVisible() const;
    OrvelWidget* Cover() const;      // the menu or the chat, when one is open: it has every touch
    void SetFishing(bool isFishing); // while a line is out the bait stays as it is
    bool HasFishOn() const;          // a finger reels, whatever lies below it

    WidgetPlayerInfo* PlayerInfo = nullptr;
    WidgetGoodsLootPlayer *CashInventory = nullptr, *CoinInventory = nullptr;
    OrvelButton *FishbookButton = nullptr, *PauseButton = nullptr, *KitButton = nullptr;
    OrvelButton *PowerUpButton = nullptr, *FeedbackButton = nullptr; // not in every game
    WidgetHudMenu* HudMenu = nullptr;
    WidgetBaitButton* BaitWidget = nullptr;
    OrvelPivot *ActivityPivot = nullptr, *MissionPivot = nullptr; // where others put what they show
    OrvelWidget* DynamicHudButtons = nullptr;
    ChestSlotsWidgets* ChestSlots = nullptr;    // not in tutorials
    WidgetHudAvatarTray* AvatarsTray = nullptr; // neither
    WidgetChatGameOverlay* ChatWindow = nullptr;
    OrvelWidget* Toasts = nullptr; // slide in here, in front of the rest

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
    bool _givesWay = false; // to a screen that needs the place
    float _missionAlpha = 1;
};

}
