// How many frames a second the game runs at: 60, or 30 when the player wants to save power.
#pragma once

#include "engine/component.h"

namespace tidewake {

class FrameRateSetup : public Component {
public:
    static bool IsLowPower() { return isLowPower; }
    static void SetLowPower(bool lowPower); // kept on this device

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Apply();

    static inline FrameRateSetup* instance = nullptr;
    static inline bool isLowPower = false;
};

}
