// Gives overlapping objects different depths, so that they are always drawn in the same order.
#pragma once

#include "engine/standard.h"

namespace tidewake {

class ZAllocator {
public:
    explicit ZAllocator(int startingZ) : _startingZ(startingZ), _currentZ(startingZ + 1) {}

    int GetFreeZ(bool isMaster) { // objects that this client simulates share the first depth
        if (isMaster) return _startingZ;
        if (_zAvailable.empty()) return ++_currentZ;
        int z = _zAvailable.back();
        _zAvailable.pop_back();
        return z;
    }
    void ReturnZ(int z) { _zAvailable.push_back(z); }

private:
    std::vector<int> _zAvailable;
    int _startingZ, _currentZ;
};

}
