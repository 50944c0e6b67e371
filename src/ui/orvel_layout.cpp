#include "ui/orvel_layout.h"

#include "engine/log.h"
#include "ui/orvel_settings.h"

#include <cstdio>

namespace tidewake {

static std::string Text(float number) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", double(number));
    return text;
}

OrvelLayout& OrvelLayout::Create(OrvelDirection flow) { return Create(OrvelSettings::DefaultStyle(), flow); }
OrvelLayout& OrvelLayout::Create(StyleRef style, OrvelDirection flow) {
    auto& layout = OrvelUtil::Create<OrvelLayout>(std::move(style));
    layout.Object().SetName("Layout");
    layout.SetFlow(flow);
    return layout;
}

void OrvelLayout::LayoutChildsImpl() {
    for (OrvelWidget* child : GetChilds()) child->ApplyStyle();
    const Rect& zone = ChildsZone();
    bool vertical = _flow == OrvelDirection::Vertical;
    float along = vertical ? zone.Height : zone.Width;
    float other = std::min(zone.Width, zone.Height);

    float fixed = 0, weights = 0;
    for (const OrvelWidget* child : GetChilds()) {
        const OrvelSize& size = *child->Size();
        bool square = child->GetConstraint() == OrvelConstraint::Square;
        if (size.IsFixed())
            fixed += size.Value();
        else if (square)
            fixed += other;
        else
            weights += size.Value();
    }
    if (_activeLayoutWarning && along > 0 && fixed > along + 1e-4f * std::max(1.f, along) && IsVisible())
        LogWarning(Object().Name() +
                   " is not big enough to support all of the widgets! Fixed widgets are too large: zone " +
                   (vertical ? "height" : "witdh") + " = " + Text(along) + ", while children are " + Text(fixed));
    float free = std::max(0.f, along - fixed);

    // A column swaps its top and bottom padding: the first child starts at -zone.Y, so the space above it is as high
    // as the bottom padding.
    float at = vertical ? -zone.Y : zone.X;
    for (size_t i = 0; i < GetChilds().size(); ++i) {
        OrvelWidget& child = *GetChilds()[i];
        const OrvelSize& size = *child.Size();
        float length = size.IsFixed()                                     ? size.Value()
                       : child.GetConstraint() == OrvelConstraint::Square ? other
                       : weights > 0                                      ? free / weights * size.Value()
                                                                          : 0;
        if (vertical) {
            at -= length;
            child.Layout({zone.X, at, zone.Width, length});
        } else {
            child.Layout({at, zone.Y, length, zone.Height});
            at += length;
        }
    }
}

}
