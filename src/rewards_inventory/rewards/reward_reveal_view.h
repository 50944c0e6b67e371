// A chest opens and its contents fly out, or a kit that the player has bought appears. Then the effects of the kit are
// revealed.
#pragma once

#include "fishing/gear/kit.h"
#include "gamedata/chest_database.h"
#include "model/goods_inventory.h"
#include "ui/orvel_grid.h"
#include "ui/orvel_icon.h"
#include "ui/orvel_label.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class WidgetRarity;

class RewardRevealView : public OrvelView {
public:
    // If a chest is opened, kit is the kit that it contains, or null. If the player has bought a kit, chest is null.
    static RewardRevealView& Create(GameMenuContext& context, const ChestConfig* chest, const GoodsInventory& rewards,
                                    const Kit* kit);
    // onDone is called when the player taps the button that appears at the end of the animation.
    void SetOnDone(std::function<void()> onDone) { _onDone = std::move(onDone); }

protected:
    void LayoutChildsImpl() override; // the first call starts the animation

private:
    struct RewardInfo {
        OrvelWidget* Widget = nullptr; // the picture that flies out of the box
        std::string Title;
        std::optional<Rarity> Stars;
    };
    struct EffectInfo {
        Rarity Strength = Rarity::None;
        OrvelWidget* Pane = nullptr; // the background of both labels
        OrvelLabel *Name = nullptr, *Value = nullptr;
    };

    void AddReward(int place, OrvelWidget& shown, std::string title, std::optional<Rarity> stars);
    void PrepareGoods(const GoodsInventory& rewards);
    void PrepareKit(const Kit& kit);
    void ShowMainReward(const RewardInfo& reward);
    Task PlayCR();
    Task OpenBoxCR();
    Task FlyOutCR(Vec3 from);
    Task RevealEffectsCR();

    GameMenuContext* _context = nullptr;
    const ChestConfig* _chest = nullptr;
    std::function<void()> _onDone;
    OrvelWidget *_background = nullptr, *_rarityLayout = nullptr, *_boxTarget = nullptr, *_buttonsLayout = nullptr;
    OrvelLayout* _descriptionLayout = nullptr;
    OrvelLabel* _titleLabel = nullptr;
    OrvelDynamicGrid* _gridRewards = nullptr;
    WidgetRarity* _rarityWidget = nullptr;
    std::vector<RewardInfo> _rewards;
    std::vector<EffectInfo> _effects;
    bool _animateTitle = false, _firstChildrenLayout = true;
};

}
