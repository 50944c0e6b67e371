// When a promo may show itself: by the player's level, the game mode, and how long ago it was last seen here.
#pragma once

#include "common/collections.h"
#include "common/date_time.h"
#include "gamedata/scheduled_promo_database.h"

namespace tidewake {

class PlayerLevelManager;

// Its name, with a small first letter, is the id of the table's row.
enum class ScheduledPromoID : int32_t { BaitOffer };

struct PromoProfile {
    std::string ID, LastSeenTime; // by the clock on the player's wall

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
