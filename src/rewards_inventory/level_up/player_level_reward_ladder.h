// A list of the rewards for each level around the player's own: those for everybody, and the extra ones for players
// with the VIP pass.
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
    int AddRewards(OrvelWidget& cell, const std::optional<GoodsInventory>& goods); // returns how many were added

    GameMenuContext* _context = nullptr;
    bool _isVIP = false;
};

struct PlayerLevelRewardLadderController {
    static void ShowRewardLadder(GameMenuContext& context); // no screen has a button for it
};

}
