// A text on a plate. The plate is as large as the text, not as the widget.
#pragma once

#include "ui/orvel_label.h"

namespace tidewake {

class PlatedLabel : public OrvelLabel {
public:
    Vec2 Rim = {0.2f, 0.2f};      // distance from the text to the plate's edge, in world units
    Bounds Plate{{0, 0}, {0, 0}}; // the plate's area, relative to the widget's centre

protected:
    void Align() override {
        OrvelLabel::Align();
        if (!GetBackground() || !GetTextRenderer()) return;
        Bounds text = GetTextRenderer()->GetTextMesh().BoundsIn({});
        Plate = {text.Min - Rim, text.Max + Rim};
        Vec2 middle = Plate.Center(), size = Plate.Size();
        GetBackground()->SetRect({middle.X, middle.Y, size.X, size.Y});
    }
};

}
