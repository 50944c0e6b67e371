// Declared lengths. A Fixed size is in layout units, which the canvas turns into world units; a Fluid one is a weight
// that shares out free length, or a fraction of a zone's side when it is a spacing.
#pragma once

#include "engine/vector.h"

namespace tidewake {

enum class OrvelSizeType : uint8_t { Fluid, Fixed };

class OrvelSize;
using SizeRef = std::shared_ptr<OrvelSize>;

// Shared by reference: never give one size to two widgets, for its ratio follows the last one that moved.
class OrvelSize {
public:
    OrvelSize(OrvelSizeType sizeType, float v) : _sizeType(sizeType), _value(v) {}
    static SizeRef Fixed(float s) { return std::make_shared<OrvelSize>(OrvelSizeType::Fixed, s); }
    static SizeRef Fluid(float s) { return std::make_shared<OrvelSize>(OrvelSizeType::Fluid, s); }
    static const SizeRef& Default(); // one Fixed 0 for all

    float Value() const { return IsFixed() ? _value * _ratio : _value; }
    float Units() const { return _value; } // layout units, or the weight
    bool IsFluid() const { return _sizeType == OrvelSizeType::Fluid; }
    bool IsFixed() const { return _sizeType == OrvelSizeType::Fixed; }
    void SetRatio(float ratio) { _ratio = ratio; }

private:
    OrvelSizeType _sizeType;
    float _value;
    float _ratio = 1; // world units a layout unit, once the widget is under a canvas
};

// Short forms for screens
inline SizeRef Fixed(float units) { return OrvelSize::Fixed(units); }
inline SizeRef Fluid(float weight) { return OrvelSize::Fluid(weight); }

// Lengths of the four sides in world units
struct OrvelInsets {
    float Top = 0, Bottom = 0, Left = 0, Right = 0;
};

// The four sides of a padding or margin. Equal means: the very same sizes.
class OrvelSpacingInfo {
public:
    OrvelSpacingInfo(); // "not set": a style's own spacing holds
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

    static SizeRef Validate(SizeRef size); // a Fluid side lies between 0 and 1
    void SetRatio(float ratio) const;
    bool IsDefault() const { return _default; }
    OrvelInsets Lengths(float width, float height) const; // Fluid sides are fractions of these
    bool operator==(const OrvelSpacingInfo&) const = default;

private:
    void Set(SizeRef& side, SizeRef size);

    SizeRef _top, _bottom, _left, _right;
    bool _default = true;
};

}
