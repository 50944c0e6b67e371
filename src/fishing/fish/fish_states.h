// The states of a fish. Each fish is in two states at once: a global state, which tells who controls the fish or how it
// leaves the sea, and a state that tells what the fish does on a hook.
#pragma once

#include "fishing/fish/fish_entity.h"

namespace tidewake {

using FishState = State<FishEntity, EntityMessage>;

struct FishStates {
    static const FishState &Puppet, &Attack, &HookedFighting, &HookedResting, &HookedStunned, &HookedTutorialResting;
    static const FishState &GlobalDefault, &GlobalSlave, &GlobalMaster, &GlobalCaptured, &GlobalDespawn;
};

}
