#include "hud/widgets/widget_horizontal_spacer.h"

#include "ui/orvel_canvas.h"

namespace tidewake {

WidgetHorizontalSpacer& WidgetHorizontalSpacer::Create(StyleRef style, float maxSize) {
    auto& spacer = OrvelUtil::Create<WidgetHorizontalSpacer>(OrvelSettings::DefaultStyle());
    spacer._maxHorizontalSize = maxSize;
    OrvelLayout& row = spacer.Add(OrvelLayout::Create(OrvelDirection::Horizontal));
    row.Add(OrvelSpacer::Create());
    OrvelLayout& column = row.Add(OrvelLayout::Create(std::move(style), OrvelDirection::Vertical));
    row.Add(OrvelSpacer::Create());
    spacer._column = &column;
    return spacer;
}

void WidgetHorizontalSpacer::LayoutImpl(Rect zone) {
    if (Canvas()) {
        const OrvelCamera& camera = Canvas()->Camera();
        float width = std::min(camera.ScreenWidth() / camera.ReferenceRatio, _maxHorizontalSize);
        auto side = [width](const SizeRef& size) { // returns layout units; Value() of a Fixed size is in world units
            return size->IsFixed() ? size->Units() : size->Value() * width;
        };
        width -= side(GetPadding().Left()) + side(GetPadding().Right());
        if (!_column->Size()->IsFixed() || _column->Size()->Units() != width) _column->SetSize(Fixed(width));
    }
    OrvelWidget::LayoutImpl(zone);
}

}
