#include "ui/orvel_size.h"

#include "engine/log.h"

namespace tidewake {

const SizeRef& OrvelSize::Default() {
    static const SizeRef zero = Fixed(0);
    return zero;
}

OrvelSpacingInfo::OrvelSpacingInfo() : _top(OrvelSize::Default()), _bottom(_top), _left(_top), _right(_top) {}

OrvelSpacingInfo::OrvelSpacingInfo(SizeRef size) : OrvelSpacingInfo(size, size) {}

OrvelSpacingInfo::OrvelSpacingInfo(SizeRef horizontal, SizeRef vertical)
    : _top(Validate(std::move(vertical)))
    , _bottom(_top)
    , _left(Validate(std::move(horizontal)))
    , _right(_left)
    , _default(false) {}

OrvelSpacingInfo::OrvelSpacingInfo(SizeRef top, SizeRef bottom, SizeRef left, SizeRef right)
    : _top(Validate(std::move(top)))
    , _bottom(Validate(std::move(bottom)))
    , _left(Validate(std::move(left)))
    , _right(Validate(std::move(right)))
    , _default(false) {}

SizeRef OrvelSpacingInfo::Validate(SizeRef size) {
    if (size->IsFixed() || (size->Value() >= 0 && size->Value() <= 1)) return size;
    LogWarning("Fluid spacing info value must be between 0f and 1f! Clamping value...");
    return OrvelSize::Fluid(std::clamp(size->Value(), 0.f, 1.f));
}

void OrvelSpacingInfo::Set(SizeRef& side, SizeRef size) {
    side = Validate(std::move(size));
    _default = false;
}

void OrvelSpacingInfo::SetRatio(float ratio) const {
    for (const SizeRef& side : {_top, _bottom, _left, _right}) side->SetRatio(ratio);
}

OrvelInsets OrvelSpacingInfo::Lengths(float width, float height) const {
    if (_default) return {};
    auto length = [](const SizeRef& side, float whole) {
        return side->IsFixed() ? side->Value() : side->Value() * whole;
    };
    return {length(_top, height), length(_bottom, height), length(_left, width), length(_right, width)};
}

}
