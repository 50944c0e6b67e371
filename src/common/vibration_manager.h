// The phone's vibration patterns. Computers cannot vibrate, so this only logs them.
#pragma once

#include "engine/component.h"

namespace tidewake {

class VibrationManager : public Component {
public:
    enum class Pattern : uint8_t { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact };

    virtual void TriggerDefault() { Vibrate("Default"); }
    virtual void TriggerVibrate() { Vibrate("Vibrate"); }
    virtual void TriggerSelection() { Trigger(Pattern::Selection); }
    virtual void TriggerSuccess() { Trigger(Pattern::Success); }
    virtual void TriggerWarning() { Trigger(Pattern::Warning); }
    virtual void TriggerFailure() { Trigger(Pattern::Failure); }
    virtual void TriggerLightImpact() { Trigger(Pattern::LightImpact); }
    virtual void TriggerMediumImpact() { Trigger(Pattern::MediumImpact); }
    virtual void TriggerHeavyImpact() { Trigger(Pattern::HeavyImpact); }

private:
    void Trigger(Pattern pattern);
    void Vibrate(std::string_view name);
};

}
