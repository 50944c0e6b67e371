// What each level brings, in a list around the player's own: to everybody, and on top to those with the VIP pass.
#pragma once

#include "model/goods_inventory.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;

class PlayerLevelRewardLadderView : public OrvelView {
public:
    static PlayerLevelRewardLadderView& Create(GameMenuContext& context, int playerLevel, bool isVIP);

private:
    OrvelWidget& CreateRow(int level);
    OrvelWidget& CreateVIPCell(const std::optional<GoodsInventory>& goods);
    int AddRewards(OrvelWidget& cell, const std::optional<GoodsInventory>& goods); // how many there are

    GameMenuContext* _context = nullptr;
    bool _isVIP = false;
};

struct PlayerLevelRewardLadderController {
    static void ShowRewardLadder(GameMenuContext& context);
};

}
