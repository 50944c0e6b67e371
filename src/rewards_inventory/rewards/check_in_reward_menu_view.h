// The reward of the day and of the days in a row. It closes once everything is claimed.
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
    struct Claim { // copies of the rewards, which fly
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
