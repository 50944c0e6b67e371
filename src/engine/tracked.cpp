#include "engine/tracked.h"

namespace tidewake {

std::vector<uint32_t> detail::trackedGenerations;

namespace {
std::vector<uint32_t> freeSlots;
}

Tracked::Tracked() {
    if (freeSlots.empty()) {
        _slot = uint32_t(detail::trackedGenerations.size());
        detail::trackedGenerations.push_back(0);
    } else {
        _slot = freeSlots.back();
        freeSlots.pop_back();
    }
    _generation = detail::trackedGenerations[_slot];
}

Tracked::~Tracked() {
    ForgetHandles();
    freeSlots.push_back(_slot);
}

void Tracked::ForgetHandles() {
    uint32_t& generation = detail::trackedGenerations[_slot];
    if (generation == _generation) ++generation;
}

}
