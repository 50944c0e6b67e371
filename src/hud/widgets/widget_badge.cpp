#include "hud/widgets/widget_badge.h"

#include "ui/orvel_extension.h"
#include "ui/orvel_layout.h"
#include "ui/orvel_settings.h"

namespace tidewake {

WidgetBadge& WidgetBadge::Create(const std::string& iconName) {
    constexpr float SIZE = 1.6f; // layout units
    auto& badge = OrvelUtil::Create<WidgetBadge>(OrvelSettings::DefaultStyle());
    badge._icon = &OrvelIcon::Create(iconName);
    badge._label = &badge._icon->Add(OrvelLabel::Create("!"));
    badge._label->SetMargin(Fluid(0.2f));
    auto& place = OrvelSpacer::Create(Fixed(SIZE));
    place.Add(OrvelPivot::Create({0, 0, -0.5f})).Add(*badge._icon);
    auto& row = Row(OrvelSpacer::Create(), place);
    auto& column = badge.Add(Column(row, OrvelSpacer::Create()));
    row.SetSize(Fixed(SIZE));
    row._activeLayoutWarning = column._activeLayoutWarning = false;
    return badge;
}

void WidgetBadge::Animate(bool animate) {
    _isAnimated = animate;
    if (_isLaidOut) UpdateAnim();
}

void WidgetBadge::LayoutChildsImpl() {
    OrvelWidget::LayoutChildsImpl();
    _iconDefaultPosition = _icon->Object().Position();
    if (!std::exchange(_isLaidOut, true)) UpdateAnim();
}

void WidgetBadge::UpdateAnim() {
    if (_isAnimated == _bounces) return;
    _bounces = _isAnimated;
    if (_bounces) {
        _bounceAnim = DOBounce(*_icon, 0.5f, 0.125f, 1);
    } else {
        _bounceAnim.Kill();
        _icon->Object().SetPosition(_iconDefaultPosition);
    }
}

}
