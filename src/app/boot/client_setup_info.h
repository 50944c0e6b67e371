// One of the clients that share this program: one for players, several on one screen for development.
#pragma once

#include "engine/vector.h"

namespace tidewake {

struct ClientSetupInfo {
    std::string IronquayHost; // the backend
    int ClientIndex = 0;
    int ClientCount = 1;

    void Fields(auto& field) {
        field("IronquayHost", IronquayHost);
        field("ClientIndex", ClientIndex);
        field("ClientCount", ClientCount);
    }

    // Its band of the screen, in fractions of it
    Rect GetCameraRect() const {
        auto count = float(ClientCount);
        float margin = ClientCount == 1 ? 0 : 0.02f;
        float height = (1 - margin * count) / count;
        return {margin / 2, float(ClientIndex) * (margin + height), 1 - margin, height};
    }
};

}
