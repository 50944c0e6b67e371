// Shows numbers in the sea: lost hit points and a size bonus where a fish bites, and coins where a fish is landed.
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
