// Rewards for coming back: for days in a row, and for the total number of days. The player has to claim them to close
// the screen.
#pragma once

#include "economy/reward_queue/reward_presenter.h"
#include "model/goods_inventory.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class OrvelButton;
class WidgetReward;

class CheckInRewardMenuView : public OrvelView {
public:
    using Redeem = IRewardPresenter::Redeem;
    static CheckInRewardMenuView& Create(GameMenuContext& context, const IRewardPresenter::CheckIn& checkIn,
                                         Redeem redeemDaily, Redeem redeemStreak);

private:
    struct Claim { // rewards that wait to be claimed: the icons that will fly, and what to call when they arrive
        std::vector<WidgetReward*> Widgets;
        Redeem OnArrival;
    };

    OrvelWidget& CreateCalendar(int streakCount);
    void AddDailyReward(OrvelWidget& column, const IRewardPresenter::CheckIn& checkIn);
    OrvelButton& CreateDay(std::string title, const GoodsInventory& goods, bool isClaimable, Claim& claim);
    void CheckCloseButton();

    GameMenuContext* _context = nullptr;
    Claim _streak, _daily;
    OrvelButton* _closeButton = nullptr;
};

}
