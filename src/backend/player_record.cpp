#include "backend/player_record.h"

#include "common/localization.h"
#include "engine/log.h"

namespace tidewake {

void PlayerRecord::AfterReading() {
    size_t fraction = UpdateTime.find('.');
    UpdateTime = fraction == UpdateTime.npos ? "" : UpdateTime.substr(0, fraction) + "Z";
    UpdateDateTime = TimeUtil::Parse(UpdateTime, TimeUtil::InvalidDate);
    if (UpdateDateTime != TimeUtil::InvalidDate) return;
    LogWarning("Failed to parse UpdateTime from PlayerRecord. Date = " + UpdateTime + ", uid = " + UID);
    UpdateDateTime = DateTime::UtcNow().AddSeconds(Clock::LocalOffset() - 86400); // long enough ago to count as offline
}

}
