// The states of a fish. The global states tell who controls the fish, the others what it does on a hook.
#pragma once

#include "fishing/fish/fish_entity.h"

namespace tidewake {

using FishState = State<FishEntity, EntityMessage>;

struct FishStates {
    static const FishState &Puppet, &Attack, &HookedFighting, &HookedResting, &HookedStunned, &HookedTutorialResting;
    static const FishState &GlobalDefault, &GlobalSlave, &GlobalMaster, &GlobalCaptured, &GlobalDespawn;
};

}
