// Keeps an ad loaded for each placement, and counts how many more ads the player may watch there today.
#pragma once

#include "accounts_services/ads/rewarded_ad.h"
#include "common/date_time.h"
#include "gamedata/ad_placement_database.h"

#include <map>

namespace tidewake {

struct PlacementProfile {
    std::string PlacementId;
    int ViewsRemaining = 0;

    template<class Visitor> void Fields(Visitor& field) {
        field("PlacementId", PlacementId);
        field("ViewsRemaining", ViewsRemaining);
    }
};

struct PlacementProfiles { // how many ads the player may still watch until ResetTime
    std::vector<PlacementProfile> Profiles;
    std::string ResetTime;

    PlacementProfile* GetProfile(std::string_view placementId) {
        auto found = std::ranges::find(Profiles, placementId, &PlacementProfile::PlacementId);
        return found == Profiles.end() ? nullptr : &*found;
    }
    template<class Visitor> void Fields(Visitor& field) {
        field("Profiles", Profiles);
        field("_resetTimeString", ResetTime);
    }
};

struct RewardedAdEvents { // all pass the placement's id; failures also pass the reason
    Event<const std::string&> AdLoadedEvent, AdPreOpeningEvent, AdOpeningEvent, AdClosedEvent, UserEarnedRewardEvent;
    Event<const std::string&, const std::string&> AdFailedToLoadEvent, AdFailedToShowEvent;
};

class RewardedAdManager : public Component {
public:
    RewardedAdManager& Setup(SystemContext& system, const AdPlacementDatabase& adPlacementDB);
    RewardedAdEvents& Events() { return _events; }

    bool IsReady(const std::string& adPlacementID) const;
    bool ShowAd(const std::string& adPlacementID); // false if the ad isn't ready; it is then being loaded
    int GetRemainingView(const std::string& adPlacementID);

private:
    void CreateAndLoadRewardedAd(const std::string& adPlacementID);
    Task ShowCR(std::string adPlacementID);
    void UpdatePlacementProfiles(); // resets the counts when a new day has begun
    void SavePlacementData();
    Task SaveCR();

    SystemContext* _system = nullptr;
    const AdPlacementDatabase* _adPlacementDB = nullptr;
    RewardedAdEvents _events;
    std::map<std::string, Weak<RewardedAd>> _rewardedAds;
    PlacementProfiles _placementProfiles;
};

}
