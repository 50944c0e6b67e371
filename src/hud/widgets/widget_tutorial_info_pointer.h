// An arrow that moves back and forth next to the widget that the player should use, with a short text.
#pragma once

#include "ui/orvel_layout.h"
#include "ui/orvel_pivot.h"

namespace tidewake {

enum class ArrowDirection : uint8_t { Left, Right, Up, Down }; // where the arrow points

// Add the pointer as a child of the widget that it should point at.
class WidgetTutorialInfoPointer : public OrvelWidget {
public:
    static WidgetTutorialInfoPointer& Create(ArrowDirection direction, std::string text,
                                             StyleRef textStyle = OrvelSettings::DefaultStyle());
    void SetOffset(Vec2 offset) { _offset = offset; } // layout units

protected:
    void LayoutImpl(Rect zone) override;

private:
    OrvelPivot* _pivot = nullptr;
    ArrowDirection _arrowDirection = ArrowDirection::Left;
    Vec2 _offset;
};

}
