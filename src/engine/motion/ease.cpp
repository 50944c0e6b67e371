#include "engine/motion/ease.h"

#include "engine/vector.h"

namespace tidewake {

float Eased(Ease ease, float share) {
    float t = std::clamp(share, 0.f, 1.f);
    float left = 1 - t;
    if (t == 0 || (t == 1 && ease != Ease::Punch)) return t;
    switch (ease) {
    case Ease::Linear: return t;
    case Ease::InSine: return 1 - std::cos(t * PI / 2);
    case Ease::OutSine: return std::sin(t * PI / 2);
    case Ease::InOutSine: return (1 - std::cos(t * PI)) / 2;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return 1 - left * left;
    case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * left * left;
    case Ease::InCubic: return t * t * t;
    case Ease::OutCubic: return 1 - left * left * left;
    case Ease::OutExpo: return 1 - std::exp2(-10 * t);
    case Ease::OutBack: return 1 - left * left * (2.7f * left - 1.7f); // overshoots by 10 %
    case Ease::OutElastic: return 1 - std::exp2(-10 * t) * std::cos(t * 2 * PI / 0.3f);
    case Ease::Berp:
        return (std::sin(t * PI * (0.2f + 2.5f * t * t * t)) * std::pow(left, 2.2f) + t) * (1 + 1.2f * left);
    case Ease::Punch: return t == 1 ? 0 : 1.5f * std::sin(3 * PI * t) * left * left;
    }
    return t;
}

}
