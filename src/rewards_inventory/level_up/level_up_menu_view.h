// A new level: its number is stamped, then the player opens its boxes. The second box is for those with the VIP pass.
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
    // The reward is collected when its first icon has arrived, or at once when none can fly. After it comes the place
    // that this level opens.
    static void Show(GameMenuContext& context, int playerLevel, const GoodsInventory& baseRewards,
                     const GoodsInventory& vipRewards, std::function<bool()> isVIP,
                     std::function<void()> onRewardCollected);

protected:
    void OnDestroy() override;

private:
    struct Box {
        OrvelButton* Button = nullptr; // none when the level has no such box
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
    const GameStageConfig* _unlockedStage = nullptr; // by this level; none by most
    std::function<bool()> _isVIP;                    // it may change while this is open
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
