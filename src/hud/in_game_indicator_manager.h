// Shows numbers in the sea, at the place where something happens: the effects of a bite, and the coins for a catch.
#pragma once

#include "engine/component.h"

namespace tidewake {

class EntityMessage;
class GameMenuContext;

class InGameIndicatorManager : public Component {
public:
    InGameIndicatorManager& Setup(GameMenuContext& context);

private:
    void OnEntityMessage(const EntityMessage& message);

    GameMenuContext* _context = nullptr;
};

}
