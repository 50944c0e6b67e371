// What this player's boat is doing. Other players' boats get no input on this client: once they have a hook, they stay
// in the state Idle, even while their players fish.
#pragma once

#include "app/session/entities/state_machine.h"
#include "fishing/boat/boat_entity.h"

namespace tidewake {

using BoatState = State<BoatEntity, EntityMessage>;

struct BoatStates {
    static const BoatState &Init, &Idle, &Casting, &Released, &Reeling, &Dashing, &Collecting, &PostCollect;
    static const BoatState &GlobalDefault, &GlobalDespawn;
};

}
