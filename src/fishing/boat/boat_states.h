// What a boat is doing. Other players' boats only wait for their first hook and then stay idle.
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
