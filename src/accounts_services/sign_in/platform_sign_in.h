// Signs in with the player's account at another provider, such as Play Games. Signing in by e-mail has its own screens.
#pragma once

#include "backend/cloud/cloud_auth_service.h"
#include "engine/component.h"

namespace tidewake {

class OrvelCanvas;
class SystemContext;

struct PlatformSignIn {
    // Shows a message on the canvas if signing in fails, except after a failed login to Play Games.
    static void Ask(Component& asker, SystemContext& system, OrvelCanvas& canvas, const AuthProvider& provider,
                    std::function<void(const CloudCredential&)> onSignedIn);
};

}
