#include "hud/menu/menu_context.h"

#include "accounts_services/analytics/analytics_manager.h"
#include "app/shell/system_context.h"
#include "hud/menu/menu_sounds.h"

namespace tidewake {

void MenuContext::SetupContext(SystemContext& system) {
    _systemContext = &system;
    _canvas = &CreateOrvelCanvas(system);
    _canvas->Events.ViewFocusedEvent.Join(
        *this, [this](OrvelView& view) { _systemContext->AnalyticsManager().SetCurrentScreen(ScreenClass(view)); });
    Object().Add<MenuSoundFXManager>().Setup(system, _canvas->Events);
}

std::string MenuContext::ScreenClass(const OrvelView& view) const {
    std::string name = view.TypeName();
    if (name.ends_with("HudView")) return "Game.Hud." + name;
    size_t menu = name.rfind("MenuView");
    return "Game.Menu." + (menu == name.npos ? "" : name.substr(0, menu) + ".") + name;
}

OrvelCanvas& MenuContext::CreateLayer(const Component& owner, IOrvelSystem* system, InputManager& input,
                                      OrvelSettings::UILayer layer, OrvelSettings::UIDepth depth,
                                      OrvelSettings::UIInputPriority priority, Rect viewport) {
    OrvelCamera& camera = NewChild<OrvelCamera>(owner).Setup(layer, depth, ClearMode::Depth, viewport);
    OrvelCanvas& canvas = NewChild<OrvelCanvas>(owner);
    InputHandler& handler = input.CreateInputHandler(canvas.Object(), int(priority), false);
    return canvas.Setup(system, layer, camera, handler, OrvelSettings::DefaultStyle());
}

}
