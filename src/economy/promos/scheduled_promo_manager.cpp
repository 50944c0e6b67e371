#include "economy/promos/scheduled_promo_manager.h"

#include "common/enum_util.h"
#include "common/localization.h"
#include "economy/levels/player_level_manager.h"
#include "engine/device/files.h"
#include "engine/json.h"

namespace tidewake {

static constexpr const char* PromoProfilesKey = "PromoProfiles";

ScheduledPromoManager::ScheduledPromoManager(const ScheduledPromoDatabase& scheduledPromoDB, std::string gameModeID,
                                             const PlayerLevelManager& levelManager)
    : _scheduledPromoDB(scheduledPromoDB)
    , _gameModeID(std::move(gameModeID))
    , _levelManager(levelManager) {
    FromJson(Preferences::GetString(PromoProfilesKey, "{}"), _promoHistory); // if unreadable, no promo counts as seen
}

DateTime ScheduledPromoManager::LocalNow() { return DateTime::UtcNow().AddSeconds(Clock::LocalOffset()); }

bool ScheduledPromoManager::IsReady(ScheduledPromoID promoID) const {
    std::string name(EnumUtil::Name(promoID));
    const ScheduledPromoConfig* promo = _scheduledPromoDB.GetConfig(StringUtil::LowercaseFirst(name));
    if (!promo || _levelManager.GetLevel() < promo->LevelRequired) return false;
    if (!promo->GameModeID.empty() && promo->GameModeID != _gameModeID) return false;
    auto profile = std::ranges::find(_promoHistory.Items(), name, &PromoProfile::ID);
    if (profile == _promoHistory.Items().end()) return true;
    double since = LocalNow().SecondsSince(TimeUtil::Parse(profile->LastSeenTime, DateTime::Min()));
    return since < 0 || since >= double(promo->CooldownHours) * 3600; // negative if the clock has been set back
}

void ScheduledPromoManager::OnPromoSeen(ScheduledPromoID promoID) {
    _promoHistory.Set({std::string(EnumUtil::Name(promoID)), TimeUtil::Format(LocalNow())});
    Preferences::SetString(PromoProfilesKey, ToJson(_promoHistory));
    Preferences::Commit();
}

}
