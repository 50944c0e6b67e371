// Signs in with an account that the player has elsewhere, by the row of its provider. Email has screens of its own.
#pragma once

#include "backend/cloud/cloud_auth_service.h"
#include "engine/component.h"

namespace tidewake {

class OrvelCanvas;
class SystemContext;

struct PlatformSignIn {
    // A failure is told on the canvas.
    static void Ask(Component& asker, SystemContext& system, OrvelCanvas& canvas, const AuthProvider& provider,
                    std::function<void(const CloudCredential&)> onSignedIn);
};

}
