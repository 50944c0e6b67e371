// Lets the player watch rewarded ads during a game, and requests the rewards from the server.
#pragma once

#include "accounts_services/ads/rewarded_ad_manager.h"

namespace tidewake {

class GameMenuContext;

class GameAdsController : public Component {
public:
    GameAdsController& Setup(GameMenuContext& menuContext, RewardedAdManager& rewardedAdManager);
    RewardedAdEvents& Events() { return _rewardedAdManager->Events(); }
    int GetRemainingView(const std::string& id) const { return _rewardedAdManager->GetRemainingView(id); }

    void ShowPlacement(const std::string& adPlacementID, uint16_t rewardProductHashedID);
    void ShowPlacementForSlot(const std::string& adPlacementID, int slotIndex);

private:
    void ShowPlacement(const std::string& adPlacementID, std::function<void()> onRewardEarned);
    void ShowAdLoadingPopup(const std::string& adPlacementID, std::function<void()> onRewardEarned);

    GameMenuContext* _menuContext = nullptr;
    RewardedAdManager* _rewardedAdManager = nullptr;
    std::function<void()> _onRewardEarned; // runs when the player has watched the current ad
};

}
