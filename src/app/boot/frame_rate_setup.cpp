#include "app/boot/frame_rate_setup.h"

#include "engine/device/files.h"
#include "engine/render/application.h"
#include "engine/scene.h"

namespace tidewake {

namespace {
constexpr const char* IsLowPowerKey = "_IsLowPower";
}

void FrameRateSetup::OnCreate() {
    if (instance) return Destroy();
    instance = this;
    isLowPower = Preferences::GetInt(IsLowPowerKey) == 1;
    Apply();
}

void FrameRateSetup::OnDestroy() {
    if (instance == this) instance = nullptr;
}

void FrameRateSetup::SetLowPower(bool lowPower) {
    if (lowPower != isLowPower) {
        Preferences::SetInt(IsLowPowerKey, lowPower);
        Preferences::Commit();
    }
    isLowPower = lowPower;
    if (instance) instance->Apply();
}

void FrameRateSetup::Apply() { Application::SetFrameRate(isLowPower ? 30 : 60); }

}
