// What lies around the sea: the player's level and money, the ways to everything the player owns, and short news. What
// no widget takes of a touch is for the boat.
#pragma once

#include "model/goods_inventory.h"
#include "ui/orvel_view.h"

namespace tidewake {

class ClientContext;
class EntityMessage;
class FishCaughtMenuController;
class GameMenuContext;
class HookEntity;
class OrvelButton;
class WidgetBaitButton;
class WidgetGoodsLootPlayer;
class WidgetPlayerFisherScore;
class WidgetPlayerInfo;
struct CaughtFish;
struct GameStageConfig;

class GameHudView : public OrvelView {
public:
    static GameHudView& Create(GameMenuContext& context);

    // Where goods fly to; none for what has no place here.
    SceneObject* GetGoodsItemInventoryTransform(const GoodsItem& goodsItem) const;

    // Level and money stand before all popups, so that rewards can be seen to arrive there. Some screens need the
    // place.
    void BringToFront() { SetDepth(-90); }
    void ResetHUDOffset() { SetDepth(0); }

    WidgetPlayerInfo* PlayerInfo = nullptr;
    WidgetGoodsLootPlayer *CashInventory = nullptr, *CoinInventory = nullptr;
    OrvelButton* FishbookButton = nullptr;
    WidgetPlayerFisherScore* FisherScore = nullptr;
    WidgetBaitButton* BaitWidget = nullptr;

    bool HandleFinger(const FingerRef& finger) override;

private:
    void SetDepth(float z);
};

class GameHudController : public Component {
public:
    GameHudController& Setup(GameMenuContext& context, ClientContext& clientContext);
    GameHudView& View() const { return *_view; }
    FishCaughtMenuController& FishCaughtMenu() const { return *_fishCaughtMenuController; }

    void ShowLevelUpMenu(int playerLevel, const GoodsInventory& baseRewards, const GoodsInventory& vipRewards,
                         std::function<void()> redeem);
    void ShowNewLocationUnlockedView(const GameStageConfig& gameStageConfig); // when the player has time for it

private:
    void OnEntityMessage(const EntityMessage& message);
    void OnHookReady(HookEntity& hook);
    void EquipNextBait();

    GameMenuContext* _context = nullptr;
    ClientContext* _clientContext = nullptr;
    GameHudView* _view = nullptr;
    FishCaughtMenuController* _fishCaughtMenuController = nullptr;
    bool _connectButtonClicked = false;
};

}
