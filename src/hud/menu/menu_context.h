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

    // Creates a canvas as a child of owner. The canvas is drawn over what is there already, and its input handler is
    // enabled only while the canvas shows a view.
    static OrvelCanvas& CreateLayer(const Component& owner, IOrvelSystem* system, InputManager& input,
                                    OrvelSettings::UILayer layer, OrvelSettings::UIDepth depth,
                                    OrvelSettings::UIInputPriority priority, Rect viewport);

protected:
    virtual OrvelCanvas& CreateOrvelCanvas(SystemContext& system) = 0;
    // Returns the name of a view in analytics, such as "Game.Hud.GameHudView" or "Game.Menu.Shop.ShopMenuView".
    virtual std::string ScreenClass(const OrvelView& view) const;

private:
    SystemContext* _systemContext = nullptr;
    OrvelCanvas* _canvas = nullptr;
};

}
