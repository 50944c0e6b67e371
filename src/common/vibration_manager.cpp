#include "common/vibration_manager.h"

#include "common/enum_util.h"
#include "engine/log.h"

namespace tidewake {

void VibrationManager::Trigger(Pattern pattern) { Vibrate(EnumUtil::Name(pattern)); }
void VibrationManager::Vibrate(std::string_view name) { LogInformation("Vibration: " + std::string(name)); }

}
