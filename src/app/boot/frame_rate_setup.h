// Sets the frame rate: 60 frames per second, or 30 in power-saving mode.
#pragma once

#include "engine/component.h"

namespace tidewake {

class FrameRateSetup : public Component {
public:
    static bool IsLowPower() { return isLowPower; }
    static void SetLowPower(bool lowPower); // saved on this device

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Apply();

    static inline FrameRateSetup* instance = nullptr;
    static inline bool isLowPower = false;
};

}
