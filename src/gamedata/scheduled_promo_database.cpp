#include "gamedata/scheduled_promo_database.h"

namespace tidewake {

const ScheduledPromoConfig* ScheduledPromoDatabase::GetConfig(std::string_view promoId) const {
    if (!_rows.empty()) return Find(promoId);
    LogWarning("ScheduledPromoConfig hasn't been parsed yet");
    return nullptr;
}

}
