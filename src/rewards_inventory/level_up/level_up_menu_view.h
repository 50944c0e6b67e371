// The screen for a new level: its number appears like a stamp, then the player opens the boxes with the rewards. The
// second box needs the VIP pass.
#pragma once

#include "engine/motion/tween.h"
#include "model/goods_inventory.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetReward;
struct GameStageConfig;

class LevelUpMenuView : public OrvelView {
public:
    // onRewardCollected may be called several times: whenever a reward icon reaches the HUD, and at once for rewards
    // that can't fly. If the level unlocks a stage, that is shown next.
    static void Show(GameMenuContext& context, int playerLevel, const GoodsInventory& baseRewards,
                     const GoodsInventory& vipRewards, std::function<bool()> isVIP,
                     std::function<void()> onRewardCollected);

protected:
    void OnDestroy() override;

private:
    struct Box {
        OrvelButton* Button = nullptr; // null if the level has no such box
        OrvelIcon* Icon = nullptr;
        std::vector<WidgetReward*> Rewards;
        bool IsOpen = false;
    };

    OrvelWidget& CreateBox(Box& box, const std::string& icon, const GoodsInventory& rewards,
                           std::function<void()> onClick);
    OrvelWidget& CreateGameStage();
    void StartAnimation();
    void ShowBoxes();
    void StartVIPAnimations();
    void StopVIPAnimations();
    void Open(Box& box, const std::string& openIcon);
    Task RevealCR(Box& box);
    void UpdateCloseButton();
    void Collect();

    GameMenuContext* _context = nullptr;
    int _playerLevel = 0;
    const GameStageConfig* _unlockedStage = nullptr; // null if this level unlocks none
    std::function<bool()> _isVIP;                    // the VIP pass may expire while the screen is open
    std::function<void()> _onRewardCollected;
    Box _free, _vip;
    OrvelLabel *_titleLabel = nullptr, *_levelLabel = nullptr, *_messageLabel = nullptr,
               *_openBoxesInstruction = nullptr;
    OrvelIcon* _levelIcon = nullptr;
    OrvelWidget *_levelLayout = nullptr, *_gameStageLayout = nullptr;
    OrvelButton* _closeButton = nullptr;
    TweenSequence _vipTweenRotation, _vipTweenBerp;
};

}
