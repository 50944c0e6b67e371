#include "app/shell/system_menu_context.h"

#include "app/shell/system_context.h"

namespace tidewake {

SystemMenuContext& SystemMenuContext::Setup(SystemContext& system, const ClientSetupInfo& clientSetupInfo) {
    _clientSetupInfo = clientSetupInfo;
    SetupContext(system);
    return *this;
}

OrvelCanvas& SystemMenuContext::CreateOrvelCanvas(SystemContext& system) {
    return CreateLayer(*this, &system, system.Input(), OrvelSettings::UILayer::System, OrvelSettings::UIDepth::System,
                       OrvelSettings::UIInputPriority::System, _clientSetupInfo.GetCameraRect());
}

}
