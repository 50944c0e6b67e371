#include "hud/widgets/widget_tutorial_info_pointer.h"

#include "hud/widgets/plated_label.h"
#include "ui/orvel_canvas.h"
#include "ui/orvel_extension.h"

namespace tidewake {

namespace {

// In layout units. WIDTH and HEIGHT are the pointer's size. ASIDE is the distance from the centre of a target to a
// pointer on its left or right. BELOW is the maximum distance from the lower edge of a target to a pointer below it.
constexpr float WIDTH = 8, HEIGHT = 6, ASIDE = 3, BELOW = 2;

}

WidgetTutorialInfoPointer& WidgetTutorialInfoPointer::Create(ArrowDirection direction, std::string text,
                                                             StyleRef textStyle) {
    auto& pointer = OrvelUtil::Create<WidgetTutorialInfoPointer>(OrvelSettings::DefaultStyle());
    pointer._arrowDirection = direction;
    pointer._pivot = &pointer.Add(OrvelPivot::Create());
    pointer._pivot->SetPadding(Fixed(0.15f));
    bool isHorizontal = direction == ArrowDirection::Left || direction == ArrowDirection::Right,
         arrowFirst = direction == ArrowDirection::Left || direction == ArrowDirection::Up;
    auto& arrow = OrvelIcon::Create("Icons/warningArrowPrefab"); // the picture points left
    static constexpr float TURNED[] = {0, 180, -90, 90};
    arrow.SetRotation(TURNED[int(direction)]);
    if (!isHorizontal) arrow.SetMargin(OrvelSize::Default(), Fluid(0.1f));
    arrow.SetSize(Fluid(isHorizontal ? 2 : 3));
    Vec3 way = Vec3{isHorizontal ? 1.f : 0.f, isHorizontal ? 0.f : 1.f, 0} *
               (direction == ArrowDirection::Left || direction == ArrowDirection::Down ? -1.f : 1.f);
    DOOffset(arrow, way, 0.2f).Loop(FOREVER, Repeat::Yoyo);
    auto& label = OrvelUtil::Create<PlatedLabel>(std::move(textStyle));
    label.Rim = {0.4f, 0.3f};
    label.SetText(std::move(text));
    label.SetAlignment(direction == ArrowDirection::Left    ? OrvelAlign::Left
                       : direction == ArrowDirection::Right ? OrvelAlign::Right
                                                            : OrvelAlign::Center);
    if (isHorizontal) label.SetSize(Fluid(5));
    auto& gap = OrvelSpacer::Create(Fixed(0.4f));
    OrvelWidget *first = &arrow, *last = &label;
    if (!arrowFirst) std::swap(first, last);
    pointer._pivot->Add(isHorizontal ? Row(*first, gap, *last) : Column(*first, gap, *last));
    return pointer;
}

void WidgetTutorialInfoPointer::LayoutImpl(Rect zone) {
    float unit = Canvas() ? Canvas()->Camera().ReferenceRatio : 1, w = WIDTH * unit, h = HEIGHT * unit;
    Vec2 centre = _offset * unit;
    switch (_arrowDirection) {
    case ArrowDirection::Left: centre.X += ASIDE * unit + w / 2; break;
    case ArrowDirection::Right: centre.X -= ASIDE * unit + w / 2; break;
    case ArrowDirection::Up: centre.Y -= (zone.Height + h) / 2 + std::min(zone.Height / 2, BELOW * unit); break;
    case ArrowDirection::Down: centre.Y += h; break;
    }
    OrvelWidget::LayoutImpl({centre.X - w / 2, centre.Y - h / 2, w, h});
}

}
