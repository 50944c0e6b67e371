// Popups about gear: one with the details of a kit and a button, and one for a full inventory.
#pragma once

#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class Kit;

class KitDetailsPopup : public OrvelView {
public:
    // onButtonClicked receives the popup, which it has to close, and the button's position.
    static KitDetailsPopup& Create(GameMenuContext& context, std::string title, std::string description,
                                   std::string buttonText, const Kit& kit,
                                   std::function<void(KitDetailsPopup& popup, Vec3 buttonPosition)> onButtonClicked);
};

class KitInventoryFullPopup : public OrvelView {
public:
    static KitInventoryFullPopup& Create(GameMenuContext& context);
    Event<> SellGearButtonClickedEvent;
};

}
