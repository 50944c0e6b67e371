#include "common/vibration_manager.h"

#include "common/enum_util.h"

namespace tidewake {

void VibrationManager::Trigger(Pattern pattern) { Vibrate(EnumUtil::Name(pattern)); }

}
