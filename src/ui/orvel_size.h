// Lengths of widgets. A Fixed size is in layout units, which the canvas converts to world units. A Fluid size is a
// weight: widgets share the free length in proportion to their weights. In a padding or margin, a Fluid size is a
// fraction of the zone's width or height.
#pragma once

#include "engine/vector.h"

namespace tidewake {

enum class OrvelSizeType : uint8_t { Fluid, Fixed };

class OrvelSize;
using SizeRef = std::shared_ptr<OrvelSize>;

// Don't use one OrvelSize for several widgets: each widget stores in it how many world units a layout unit has on its
// canvas.
class OrvelSize {
public:
    OrvelSize(OrvelSizeType sizeType, float v) : _sizeType(sizeType), _value(v) {}
    static SizeRef Fixed(float s) { return std::make_shared<OrvelSize>(OrvelSizeType::Fixed, s); }
    static SizeRef Fluid(float s) { return std::make_shared<OrvelSize>(OrvelSizeType::Fluid, s); }
    // Returns Fixed(0). Widgets may share this size, because 0 layout units are 0 world units on every canvas.
    static const SizeRef& Default();

    float Value() const { return IsFixed() ? _value * _ratio : _value; }
    float Units() const { return _value; } // layout units if Fixed, the weight if Fluid
    bool IsFluid() const { return _sizeType == OrvelSizeType::Fluid; }
    bool IsFixed() const { return _sizeType == OrvelSizeType::Fixed; }
    void SetRatio(float ratio) { _ratio = ratio; }

private:
    OrvelSizeType _sizeType;
    float _value;
    float _ratio = 1; // world units per layout unit; 1 until the widget has a canvas
};

// Short forms that keep the code of screens readable
inline SizeRef Fixed(float units) { return OrvelSize::Fixed(units); }
inline SizeRef Fluid(float weight) { return OrvelSize::Fluid(weight); }

// Lengths of the four sides in world units
struct OrvelInsets {
    float Top = 0, Bottom = 0, Left = 0, Right = 0;
};

// The four sides of a padding or margin. Two OrvelSpacingInfo are equal only if they share the same OrvelSize objects.
// Equal values aren't enough.
class OrvelSpacingInfo {
public:
    OrvelSpacingInfo(); // an unset spacing, which the style's spacing replaces
    explicit OrvelSpacingInfo(SizeRef size);
    OrvelSpacingInfo(SizeRef horizontal, SizeRef vertical);
    OrvelSpacingInfo(SizeRef top, SizeRef bottom, SizeRef left, SizeRef right);

    const SizeRef& Top() const { return _top; }
    const SizeRef& Bottom() const { return _bottom; }
    const SizeRef& Left() const { return _left; }
    const SizeRef& Right() const { return _right; }
    void SetTop(SizeRef size) { Set(_top, std::move(size)); }
    void SetBottom(SizeRef size) { Set(_bottom, std::move(size)); }
    void SetLeft(SizeRef size) { Set(_left, std::move(size)); }
    void SetRight(SizeRef size) { Set(_right, std::move(size)); }

    static SizeRef Validate(SizeRef size); // clamps a Fluid size to the range from 0 to 1
    void SetRatio(float ratio) const;
    bool IsDefault() const { return _default; }
    // Converts the sides to world units. A Fluid side is a fraction of the width or height.
    OrvelInsets Lengths(float width, float height) const;
    bool operator==(const OrvelSpacingInfo&) const = default;

private:
    void Set(SizeRef& side, SizeRef size);

    SizeRef _top, _bottom, _left, _right;
    bool _default = true;
};

}
