// Says at the place where it happens what a bite did and what a catch brought.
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
