// Decides when a promotion may be shown: by the player's level, the game mode, and when it was last seen on this
// device.
#pragma once

#include "common/collections.h"
#include "common/date_time.h"
#include "gamedata/scheduled_promo_database.h"

namespace tidewake {

class PlayerLevelManager;

// Each value's name, with a lower-case first letter, is the ID of a row in ScheduledPromoDatabase.
enum class ScheduledPromoID : int32_t { BaitOffer };

struct PromoProfile {
    std::string ID, LastSeenTime; // LastSeenTime is in local time

    const std::string& GetId() const { return ID; }
    template<class Visitor> void Fields(Visitor& field) {
        field("ID", ID);
        field("_lastSeenTime", LastSeenTime);
    }
};

class ScheduledPromoManager {
public:
    ScheduledPromoManager(const ScheduledPromoDatabase& scheduledPromoDB, std::string gameModeID,
                          const PlayerLevelManager& levelManager);

    bool IsReady(ScheduledPromoID promoID) const;
    void OnPromoSeen(ScheduledPromoID promoID);

private:
    static DateTime LocalNow();

    const ScheduledPromoDatabase& _scheduledPromoDB;
    std::string _gameModeID;
    const PlayerLevelManager& _levelManager;
    SerializableDictionary<PromoProfile> _promoHistory;
};

}
