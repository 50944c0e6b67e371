// The menus outside a game: sign-in, player name, wait screens and messages. They cover everything else of this client,
// except fatal alerts.
#pragma once

#include "app/boot/client_setup_info.h"
#include "hud/menu/menu_context.h"

namespace tidewake {

class SystemMenuContext : public MenuContext {
public:
    SystemMenuContext& Setup(SystemContext& system, const ClientSetupInfo& clientSetupInfo);

protected:
    OrvelCanvas& CreateOrvelCanvas(SystemContext& system) override;

private:
    ClientSetupInfo _clientSetupInfo;
};

}
