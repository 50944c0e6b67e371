// Has an ad ready for each place that offers one, and counts how often the player may still watch there today.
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

struct PlacementProfiles { // of one day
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

struct RewardedAdEvents { // all with the placement's id; failures with the reason too
    Event<const std::string&> AdLoadedEvent, AdPreOpeningEvent, AdOpeningEvent, AdClosedEvent, UserEarnedRewardEvent;
    Event<const std::string&, const std::string&> AdFailedToLoadEvent, AdFailedToShowEvent;
};

class RewardedAdManager : public Component {
public:
    RewardedAdManager& Setup(SystemContext& system, const AdPlacementDatabase& adPlacementDB);
    RewardedAdEvents& Events() { return _events; }

    bool IsReady(const std::string& adPlacementID) const;
    bool ShowAd(const std::string& adPlacementID); // false when none is loaded; one is being loaded then
    int GetRemainingView(const std::string& adPlacementID);

private:
    void CreateAndLoadRewardedAd(const std::string& adPlacementID);
    Task ShowCR(std::string adPlacementID);
    void UpdatePlacementProfiles(); // every day has its own views
    void SavePlacementData();
    Task SaveCR();

    SystemContext* _system = nullptr;
    const AdPlacementDatabase* _adPlacementDB = nullptr;
    RewardedAdEvents _events;
    std::map<std::string, Weak<RewardedAd>> _rewardedAds;
    PlacementProfiles _placementProfiles;
};

}
