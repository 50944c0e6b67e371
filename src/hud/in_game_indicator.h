// A short text that rises from a place in the sea and fades.
#pragma once

#include "engine/component.h"
#include "engine/vector.h"

namespace tidewake {

class InGameIndicator : public Component {
public:
    static constexpr float RISE = 2.5f; // world units

    InGameIndicator& Setup(Vec3 worldPosition, std::string text);
};

}
