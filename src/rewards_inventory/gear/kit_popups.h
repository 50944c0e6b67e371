// Two small popups about gear: one piece with something to do, and a full inventory.
#pragma once

#include "ui/orvel_button.h"
#include "ui/orvel_view.h"

namespace tidewake {

class GameMenuContext;
class Kit;

class KitDetailsPopup : public OrvelView {
public:
    // The action gets the place of the button. Whoever opens the popup closes it then.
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
