#include "accounts_services/ads/rewarded_ad_manager.h"

#include "app/shell/system_context.h"
#include "common/localization.h"
#include "engine/device/files.h"
#include "engine/json.h"

namespace tidewake {

static constexpr const char* PlacementProfilesKey = "PlacementProfiles";
static constexpr float SAVE_INTERVAL = 60; // seconds

RewardedAdManager& RewardedAdManager::Setup(SystemContext& system, const AdPlacementDatabase& adPlacementDB) {
    _system = &system;
    _adPlacementDB = &adPlacementDB;
    for (const AdPlacementConfig& placement : adPlacementDB.GetConfigs()) CreateAndLoadRewardedAd(placement.Id);
    // If the stored counts are unreadable, the player gets all of today's views again.
    FromJson(Preferences::GetString(PlacementProfilesKey, "{}"), _placementProfiles);
    Start(SaveCR());
    return *this;
}

void RewardedAdManager::CreateAndLoadRewardedAd(const std::string& id) {
    const AdPlacementConfig* placement = _adPlacementDB->GetConfig(id);
    if (!placement) return;
    auto& ad = NewChild<RewardedAd>(*this).Setup(*_system, placement->AdUnitID());
    auto drop = [this, id, &ad] {
        _rewardedAds.erase(id);
        ad.Object().Destroy();
    };
    ad.LoadedEvent.Join(*this, [this, id] { _events.AdLoadedEvent.Raise(id); });
    ad.FailedToLoadEvent.Join(*this, [this, id, drop](const std::string& reason) {
        drop();
        _events.AdFailedToLoadEvent.Raise(id, reason);
    });
    ad.OpeningEvent.Join(*this, [this, id] { _events.AdOpeningEvent.Raise(id); });
    ad.FailedToShowEvent.Join(*this, [this, id, drop](const std::string& reason) {
        drop();
        _events.AdFailedToShowEvent.Raise(id, reason);
    });
    ad.UserEarnedRewardEvent.Join(*this, [this, id] {
        UpdatePlacementProfiles();
        if (PlacementProfile* profile = _placementProfiles.GetProfile(id); profile && profile->ViewsRemaining > 0)
            --profile->ViewsRemaining;
        // Save at once. The server counts views, too, so after a restart the game would otherwise offer an ad that pays
        // nothing.
        SavePlacementData();
        _events.UserEarnedRewardEvent.Raise(id);
    });
    ad.ClosedEvent.Join(*this, [this, id, drop] {
        drop();
        CreateAndLoadRewardedAd(id);
        _events.AdClosedEvent.Raise(id);
    });
    _rewardedAds[id] = ad;
    ad.Load();
}

bool RewardedAdManager::IsReady(const std::string& id) const {
    auto ad = _rewardedAds.find(id);
    return ad != _rewardedAds.end() && ad->second.Live() && ad->second->IsLoaded();
}

bool RewardedAdManager::ShowAd(const std::string& id) {
    if (IsReady(id)) {
        Start(ShowCR(id));
        return true;
    }
    if (!_rewardedAds.contains(id)) CreateAndLoadRewardedAd(id);
    return false;
}

Task RewardedAdManager::ShowCR(std::string id) {
    _events.AdPreOpeningEvent.Raise(id);
    co_await NextFrame();
    // Check again: after a double tap, this runs twice, but the ad can be shown only once.
    if (IsReady(id)) _rewardedAds.at(id)->Show();
}

int RewardedAdManager::GetRemainingView(const std::string& id) {
    UpdatePlacementProfiles();
    const PlacementProfile* profile = _placementProfiles.GetProfile(id);
    return profile ? profile->ViewsRemaining : 0;
}

void RewardedAdManager::UpdatePlacementProfiles() {
    constexpr double DAY = 86400;
    const GameDateTime& time = _system->Time();
    if (!time.IsResting(TimeUtil::Parse(_placementProfiles.ResetTime, DateTime::Min()), DAY))
        _placementProfiles = {{}, TimeUtil::Format(time.UtcNow().Date().AddSeconds(DAY))};
    for (const AdPlacementConfig& placement : _adPlacementDB->GetConfigs())
        if (!_placementProfiles.GetProfile(placement.Id))
            _placementProfiles.Profiles.push_back({placement.Id, placement.DailyLimit});
}

void RewardedAdManager::SavePlacementData() {
    UpdatePlacementProfiles();
    Preferences::SetString(PlacementProfilesKey, ToJson(_placementProfiles));
    Preferences::Commit();
}

Task RewardedAdManager::SaveCR() {
    for (;;) {
        co_await Seconds(SAVE_INTERVAL);
        SavePlacementData();
    }
}

}
