#include "hud/widgets/widget_tutorial_info_pointer.h"

#include "ui/orvel_canvas.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

constexpr float WIDTH = 8, HEIGHT = 6; // in layout units

}

WidgetTutorialInfoPointer& WidgetTutorialInfoPointer::Create(ArrowDirection direction, std::string text) {
    auto& pointer = OrvelUtil::Create<WidgetTutorialInfoPointer>(OrvelSettings::DefaultStyle());
    pointer._arrowDirection = direction;
    pointer._pivot = &pointer.Add(OrvelPivot::Create());
    bool isHorizontal = direction == ArrowDirection::Left || direction == ArrowDirection::Right,
         arrowFirst = direction == ArrowDirection::Left || direction == ArrowDirection::Up;
    auto& arrow = OrvelIcon::Create("Icons/warningArrowPrefab"); // it points left
    static constexpr float TURNED[] = {0, 180, -90, 90};
    arrow.SetRotation(TURNED[int(direction)]);
    arrow.SetSize(isHorizontal ? Fixed(2.5f) : Fluid(1.5f));
    Vec3 way = Vec3{isHorizontal ? 1.f : 0.f, isHorizontal ? 0.f : 1.f, 0} *
               (direction == ArrowDirection::Left || direction == ArrowDirection::Down ? -1.f : 1.f);
    DOOffset(arrow, way, 0.2f).Loop(FOREVER, Repeat::Yoyo);
    auto& label = OrvelLabel::Create(std::move(text));
    label.SetWordWrapping(true).SetAlignment(direction == ArrowDirection::Left    ? OrvelAlign::Left
                                             : direction == ArrowDirection::Right ? OrvelAlign::Right
                                                                                  : OrvelAlign::Center);
    auto& gap = OrvelSpacer::Create(Fixed(0.4f));
    OrvelWidget *first = &arrow, *last = &label;
    if (!arrowFirst) std::swap(first, last);
    pointer._pivot->Add(isHorizontal ? Row(*first, gap, *last) : Column(*first, gap, *last));
    return pointer;
}

// Beside the target, whatever its size
void WidgetTutorialInfoPointer::LayoutImpl(Rect zone) {
    float unit = Canvas() ? Canvas()->Camera().ReferenceRatio : 1, w = WIDTH * unit, h = HEIGHT * unit;
    Vec2 centre = _offset * unit;
    switch (_arrowDirection) {
    case ArrowDirection::Left: centre.X += (zone.Width + w) / 2; break;
    case ArrowDirection::Right: centre.X -= (zone.Width + w) / 2; break;
    case ArrowDirection::Up: centre.Y -= (zone.Height + h) / 2; break;
    case ArrowDirection::Down: centre.Y += (zone.Height + h) / 2; break;
    }
    OrvelWidget::LayoutImpl({centre.X - w / 2, centre.Y - h / 2, w, h});
}

}
