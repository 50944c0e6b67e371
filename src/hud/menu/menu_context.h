// One layer of menus: a canvas, and what every screen on it shares.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class SystemContext;

class MenuContext : public Component {
public:
    void SetupContext(SystemContext& system);

    OrvelCanvas& Canvas() const { return *_canvas; }
    SystemContext& System() const { return *_systemContext; }

    // A canvas below the owner, over what is drawn already, with an input handler that is on while it shows something.
    static OrvelCanvas& CreateLayer(const Component& owner, IOrvelSystem* system, InputManager& input,
                                    OrvelSettings::UILayer layer, OrvelSettings::UIDepth depth,
                                    OrvelSettings::UIInputPriority priority, Rect viewport);

protected:
    virtual OrvelCanvas& CreateOrvelCanvas(SystemContext& system) = 0;
    // Under which the statistics know it: "Game.Hud.GameHudView", "Game.Menu.Shop.ShopMenuView"
    virtual std::string ScreenClass(const OrvelView& view) const;

private:
    SystemContext* _systemContext = nullptr;
    OrvelCanvas* _canvas = nullptr;
};

}
