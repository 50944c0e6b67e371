// Describes one client of this process. Players run a single client. Developers can run several, which share the
// screen.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct ClientSetupInfo {
    std::string IronquayHost; // the backend's host, without scheme or port
    int ClientIndex = 0;
    int ClientCount = 1;

    void Fields(auto& field) {
        field("IronquayHost", IronquayHost);
        field("ClientIndex", ClientIndex);
        field("ClientCount", ClientCount);
    }

    // The part of the screen that this client uses, in fractions of the screen's size. Several clients are shown one
    // above the other.
    Rect GetCameraRect() const {
        auto count = float(ClientCount);
        float margin = ClientCount == 1 ? 0 : 0.02f;
        float height = (1 - margin * count) / count;
        return {margin / 2, float(ClientIndex) * (margin + height), 1 - margin, height};
    }
};

}
